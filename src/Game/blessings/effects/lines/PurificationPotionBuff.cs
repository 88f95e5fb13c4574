/// <summary>Used up as soon as it is placed on the board. If the slot is cursed, that lifts the curse.</summary>
public sealed class PurificationPotionBuff : BlessBuff;
