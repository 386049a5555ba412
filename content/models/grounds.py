"""All hunting grounds by the names of their models and scenes."""
from canyon import Canyon
from lake import Lake
from snow import Snow
from valley import Valley

GROUNDS = {"Hunt": Valley(), "Hunt02": Lake(), "Hunt02_Winter": Snow(), "Hunt03": Canyon()}
