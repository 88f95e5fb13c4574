/// <summary>Holds what designers decided about the moon festival.</summary>
public sealed class MoonFesModeManager : Singleton<MoonFesModeManager>
{
    public MoonCollectSettings? settings;

    public MoonCollectSettings? Settings => settings;

    public MoonCollectSession CreateSession() =>
        new(
            settings
                ?? throw new InvalidOperationException(
                    "MoonCollectSettings의 맵 / 플레이어 / TileThemeDatabase 연결을 확인하세요."
                )
        );

    public static MoonFesModeManager RequireInstance() => Instance;
}
