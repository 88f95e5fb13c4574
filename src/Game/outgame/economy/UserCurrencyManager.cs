/// <summary>The purse of the account, as the server last confirmed it.</summary>
public partial class UserCurrencyManager : Singleton<UserCurrencyManager>
{
    const int DailyAdEntries = 1;

    public int GoldenKey => Server?.goldenKey ?? 0;
    public int DimensionKey => Server?.dimensionKey ?? 0;
    public int RootKey => Server?.rootKey ?? 0;

    public int StarGem => Server?.starGem ?? 0;

    /// <summary>What it takes to begin a run.</summary>
    public int Satiety => Server?.satiety ?? 0;

    public event Action<int>? OnSatietyChanged;

    static ServerAuthorityData? Server => SaveLoadDataManager.Instance?.Server;

    public event Action<int>? OnStarGemChanged;

    public bool CanReviveAd() => Revives is not { IsLeft: false };
    public void MarkReviveAdUsed() => Revives?.MarkUsed();

    static ReviveAds? Revives => SaveLoadDataManager.Instance is { } save ? new(save) : null;

    /// <summary>For the run and for the day. The revive stands, whatever comes of it.</summary>
    public Task<bool> TryUseReviveAdWithServerAsync(bool showLoading)
    {
        MarkReviveAdUsed();
        Revives?.Count();
        return Task.FromResult(Revives is not null);
    }

    /// <summary>False, and nothing is taken, when there are too few.</summary>
    /// <param name="reason">For those who read the books.</param>
    public async Task<bool> RequestSpendStarGemAsync(int amount, string reason)
    {
        if (amount <= 0 || Server is not { } purse || purse.starGem < amount) return false;
        purse.starGem -= amount;
        SaveLoadDataManager.Instance?.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        OnStarGemChanged?.Invoke(purse.starGem);
        // As a server does: never inside the question.
        await Task.Yield();
        return true;
    }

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
