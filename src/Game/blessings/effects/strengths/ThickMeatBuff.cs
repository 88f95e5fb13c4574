/// <summary>
/// Takes each condition's strength from the instance's grade for that condition's tag, as StatBuff
/// does.
/// </summary>
public sealed class ThickMeatBuff : StatBuff;
