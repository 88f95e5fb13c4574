/// <summary>
/// Relies wholly on StatBuff and has no code of its own.
/// </summary>
public sealed class DoubleAxeBuff : StatBuff;
