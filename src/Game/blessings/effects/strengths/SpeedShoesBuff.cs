/// <summary>
/// Changes stats only by its condition data, which StatBuff adds with the blessing instance as
/// owner.
/// </summary>
public sealed class SpeedShoesBuff : StatBuff;
