/// <summary>Holds what designers decided about the moon festival.</summary>
public sealed class MoonFesModeManager : Singleton<MoonFesModeManager>
{
    public MoonCollectSettings? settings;

    public MoonCollectSettings? Settings => settings;

    public static MoonFesModeManager RequireInstance() =>
        InstanceOrNone ?? throw new InvalidOperationException("Managers/MoonFesModeManager가 배치되어 있지 않습니다.");
}
