/// <summary>
/// Has only what StatBuff gives it.
/// </summary>
public sealed class LongSwordBuff : StatBuff;
