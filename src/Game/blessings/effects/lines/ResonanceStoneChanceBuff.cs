/// <summary>Has no effect of its own. It is there to complete lines on the board.</summary>
public sealed class ResonanceStoneChanceBuff : BlessBuff;
