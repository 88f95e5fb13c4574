/// <summary>A thrown bag. Its own animation makes it tumble.</summary>
public sealed class LimePowderBehaviorModule : LobBehaviorModule;
