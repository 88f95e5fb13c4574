/// <summary>
/// Inherits an EnterEffect that returns null, so its conditions are all it contributes.
/// </summary>
public sealed class SpikeGunBuff : StatBuff;
