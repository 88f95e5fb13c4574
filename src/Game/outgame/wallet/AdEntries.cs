using OutGame.Backend;

/// <summary>
/// Players can enter special modes for an advertisement instead of a key, a few times a day. Each kind of key has its
/// own count.
/// </summary>
public sealed class AdEntries(UserCurrencyManager purse)
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static int MostADay => UserCurrencyManager.Rules.eventAdEntriesADay;

    public int CountOf(string? keyType) =>
        Save.Server.lastEventModeAdEntryDate == DailyResetPolicy.DayKey() && KeyKind.Find(keyType) is { } kind
            ? kind.Entries(Save.Server)
            : 0;

    public bool IsLeft(string? keyType) => CountOf(keyType) < MostADay;

    /// <summary>
    /// Enters a mode for an advertisement. False, and nothing has changed, if no such entry is left today or the server
    /// refuses.
    /// </summary>
    public async Task<bool> Use(string keyType, bool showLoading)
    {
        string name = KeyPurse.NameOf(keyType);
        if (name.Length == 0 || !IsLeft(name))
            return false;
        ServerAnswer<WalletKeyResponse> answer = await BackendClient.Pay(
            new WalletEventModeAdEntryRequest { keyType = name },
            BackendClients.Wallet.ConsumeEventModeAdEntryAsync,
            showLoading,
            newKey: PurseCalls.KeyOf("eventModeAdEntry:" + name)
        );
        return purse.Keys.Take(answer.Said, answer.Asked);
    }

    /// <summary>
    /// Takes over the count from the answer to another call. False if there is no such mode, or if it costs no key.
    /// </summary>
    public bool TakeExact(string mode, int count)
    {
        if (count < 0 || !Enum.TryParse(mode, out GameModeType type))
            return false;
        if (KeyKind.Find(EventModeData.GetFirebaseKeyTypeForMode(type)) is not { } key)
            return false;
        ServerAuthorityData server = Save.Server;
        string today = DailyResetPolicy.DayKey();
        if (server.lastEventModeAdEntryDate != today)
        {
            server.lastEventModeAdEntryDate = today;
            foreach (KeyKind kind in KeyKind.All)
                kind.Entries(server) = 0;
        }
        key.Entries(server) = Math.Min(count, MostADay);
        Save.SaveAccountSoon();
        return true;
    }

    /// <summary>Lists the counts for developers.</summary>
    public string Describe() =>
        $"today={DailyResetPolicy.DayKey()} lastAdDate={Save.Server.lastEventModeAdEntryDate} "
        + $"goldenAd={CountOf("goldenKey")} "
        + $"dimensionAd={CountOf("dimensionKey")} rootAd={CountOf("rootKey")} "
        + $"(raw golden={Save.Server.dailyEventModeAdGoldenKeyCount} "
        + $"dimension={Save.Server.dailyEventModeAdDimensionKeyCount} "
        + $"root={Save.Server.dailyEventModeAdRootKeyCount})";
}
