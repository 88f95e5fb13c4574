/// <summary>What kind of thing a room can have placed in it.</summary>
public enum GridFeatureType
{
    Box = 0,
    Pot = 1,
    Chest = 2,
    Prop = 3,
}
