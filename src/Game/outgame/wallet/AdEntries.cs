using OutGame.Backend;

/// <summary>
/// Players can enter special modes for an advertisement instead of a key, a few times a day. Each kind of key has its
/// own count.
/// </summary>
public sealed class AdEntries(UserCurrencyManager purse)
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static int MostADay => UserCurrencyManager.Rules.eventAdEntriesADay;

    public int CountOf(ItemIDType key) =>
        Save.Server.lastEventModeAdEntryDate == DailyResetPolicy.DayKey() && KeyKind.Of(key) is { } kind
            ? kind.Entries(Save.Server)
            : 0;

    public bool IsLeft(ItemIDType key) => CountOf(key) < MostADay;

    /// <summary>
    /// Enters a mode for an advertisement. False, and nothing has changed, if no such entry is left today or the server
    /// refuses.
    /// </summary>
    public async Task<bool> Use(ItemIDType key, bool showLoading)
    {
        if (KeyKind.Of(key) is not { } kind || !IsLeft(key))
            return false;
        ServerAnswer<WalletKeyResponse> answer = await BackendClient.Pay(
            new WalletEventModeAdEntryRequest { keyType = kind.Name },
            BackendClients.Wallet.ConsumeEventModeAdEntryAsync,
            showLoading,
            newKey: PurseCalls.KeyOf("eventModeAdEntry:" + kind.Name)
        );
        return purse.Keys.TakeChange(answer.Said, answer.Asked);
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
    public string Describe()
    {
        IEnumerable<string> counts = KeyKind.All.Select(kind => $"{WordOf(kind)}Ad={CountOf(kind.Item)}"),
            raw = KeyKind.All.Select(static kind => $"{WordOf(kind)}={kind.Entries(Save.Server)}");
        return $"today={DailyResetPolicy.DayKey()} lastAdDate={Save.Server.lastEventModeAdEntryDate} "
            + $"{string.Join(' ', counts)} (raw {string.Join(' ', raw)})";

        static string WordOf(KeyKind kind) => kind.Name.Replace("Key", "", StringComparison.Ordinal);
    }
}
