/// <summary>The purse of the account, as the server last confirmed it.</summary>
public partial class UserCurrencyManager : Singleton<UserCurrencyManager>
{
    const int DailyAdEntries = 1;

    public int GoldenKey => Server?.goldenKey ?? 0;
    public int DimensionKey => Server?.dimensionKey ?? 0;
    public int RootKey => Server?.rootKey ?? 0;

    /// <summary>What it takes to begin a run.</summary>
    public int Satiety => Server?.satiety ?? 0;

    public event Action<int>? OnSatietyChanged;

    static ServerAuthorityData? Server => SaveLoadDataManager.Instance?.Server;

    public void NotifySatietyChanged() => OnSatietyChanged?.Invoke(Satiety);

    /// <summary>How often a mode of those keys was entered for an advertisement today.</summary>
    public int GetEventModeAdEntryCountForKeyType(string keyType) => Server is not { } server || server.lastEventModeAdEntryDate != DailyResetPolicy.DayKey() ? 0 : keyType switch
    {
        "goldenKey" => server.dailyEventModeAdGoldenKeyCount,
        "dimensionKey" => server.dailyEventModeAdDimensionKeyCount,
        "rootKey" => server.dailyEventModeAdRootKeyCount,
        _ => 0,
    };

    public bool CanUseEventModeAdEntryForMode(GameModeType mode) =>
        EventModeData.GetFirebaseKeyTypeForMode(mode) is { Length: > 0 } keyType && GetEventModeAdEntryCountForKeyType(keyType) < DailyAdEntries;
}
