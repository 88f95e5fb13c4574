/// <summary>
/// Uses StatBuff as it is, with nothing added.
/// </summary>
public sealed class RedHeartBuff : StatBuff;
