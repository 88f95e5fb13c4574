namespace OutGame.Boot;

/// <summary>Where the game can be had when the server names no page. Empty until it is published there.</summary>
public static class StartupGateDefaults
{
    public const string AndroidStoreUrl = "", IosStoreUrl = "";
}
