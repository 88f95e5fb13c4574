/// <summary>A lobbed bag: it tumbles as its own look does.</summary>
public sealed class LimePowderBehaviorModule : LobBehaviorModule;
