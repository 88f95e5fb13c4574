/// <summary>Does nothing by itself: it completes lines.</summary>
public sealed class ResonanceStoneScaleBuff : BlessBuff;
