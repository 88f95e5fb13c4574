/// <summary>Does nothing by itself: it completes lines.</summary>
public sealed class ResonanceStoneChanceBuff : BlessBuff;
