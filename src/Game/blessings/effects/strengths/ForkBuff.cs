/// <summary>
/// Leaves everything to StatBuff and changes nothing in it.
/// </summary>
public sealed class ForkBuff : StatBuff;
