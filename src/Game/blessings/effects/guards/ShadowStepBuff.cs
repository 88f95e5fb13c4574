/// <summary>Traps don't react to its owner. They check for this blessing themselves, so it needs no effect.</summary>
public sealed class ShadowStepBuff : BlessBuff;
