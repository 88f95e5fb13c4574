/// <summary>
/// Selects which of the floor's counters MineFinds.Add raises.
/// </summary>
public enum HiddenMineFloorLootType
{
    Grindstone = 0,
    StoneShard = 1,
    Stone = 2,
}
