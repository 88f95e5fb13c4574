/// <summary>
/// Grants its possibleConditions through the inherited EnterEffect, with no logic of its own.
/// </summary>
public sealed class ShieldBuff : StatBuff;
