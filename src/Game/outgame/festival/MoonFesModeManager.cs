/// <summary>Gives access to the settings of the moon festival.</summary>
public sealed class MoonFesModeManager : Singleton<MoonFesModeManager>
{
    public required MoonCollectSettings settings;

    public MoonCollectSettings Settings => settings;

    public MoonCollectSession CreateSession() => new(settings);

    public static MoonFesModeManager RequireInstance() => Instance;
}
