/// <summary>The potion is used up when it is laid on the board, and lifts a curse there.</summary>
public sealed class PurificationPotionBuff : BlessBuff;
