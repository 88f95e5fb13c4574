/// <summary>
/// Has no effect of its own: whoever picks something up asks <see cref="GiantRakeBlessingPickup"/>.
/// </summary>
public sealed class GiantRakeBuff : BlessBuff;
