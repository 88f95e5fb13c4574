/// <summary>Has no effect of its own: pickups ask <see cref="GiantRakeBlessingPickup"/>.</summary>
public sealed class GiantRakeBuff : BlessBuff;
