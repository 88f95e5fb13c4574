/// <summary>
/// Traps don't notice its owner. They ask for the blessing themselves, so nothing is left to do here.
/// </summary>
public sealed class ShadowStepBuff : BlessBuff;
