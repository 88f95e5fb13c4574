using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Asks the server about the hidden mine, and takes over what counts of its answers.</summary>
sealed class MineNews
{
    static readonly IReadOnlyList<int> _patienceSeconds = [5, 15, 60];

    double _notBefore;
    int _failures;
    bool _isAsking;

    /// <summary>
    /// Whether some part of the last answer couldn't count yet, so that the server has to be asked again.
    /// </summary>
    bool _looksAgain;

    /// <summary>Whether the server was told what this device knows. That is tried once after each start.</summary>
    bool _isSeeded;

    static IStoneBackendClient Stones => BackendClients.Stone;
    static GoldenPickaxes Pickaxes => Game.Own<GoldenPickaxes>();
    static MineDepth Depth => Game.Own<MineDepth>();
    static Clock Clock => Game.Current.Clock;

    /// <summary>Lets <see cref="ReadWhenDue"/> ask the server again, even if no pickaxe is due.</summary>
    public void LookAgain() => _looksAgain = true;

    /// <summary>Called in every step while the number of pickaxes is seen.</summary>
    public void ReadWhenDue()
    {
        if (!Clock.IsRealOver(_notBefore) || _isAsking)
            return;
        if (!_looksAgain && (Pickaxes.Count >= MineRules.MostPickaxes || Pickaxes.SecondsToNext > 0))
            return;
        _notBefore = Clock.RealTime + 1;
        if (!GoldenPickaxes.HasUntold)
            Read().Watch("reading the hidden mine");
    }

    public async Task Read()
    {
        if (AuthRuntimeContext.Uid.Length == 0 || _isAsking)
            return;
        bool hadToLook = _looksAgain;
        (_isAsking, _looksAgain) = (true, false);
        bool isAnswered;
        try
        {
            isAnswered = await Ask();
        }
        finally
        {
            _isAsking = false;
        }
        _failures = isAnswered ? 0 : _failures + 1;
        if (isAnswered)
            return;
        _looksAgain |= hadToLook;
        // Without a pause, a dead line would be asked in every step.
        _notBefore = Clock.RealTime + _patienceSeconds[Math.Min(_failures, _patienceSeconds.Count) - 1];
    }

    public void Take(HiddenMineStateResponse? told, bool isForced)
    {
        if (told is null)
            return;
        Depth.Take(told.floorProgress);
        Game.Own<MineFinds>().HearOfStone(told.stoneFound ? told.floorProgress : null);
        if (!Pickaxes.Take(told, isForced))
            LookAgain();
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
    }

    public Task<bool> Grant(int amount, string reason) =>
        amount < 1
            ? Task.FromResult(true)
            : Change(
                isForced: true,
                Stones.HiddenMineGrantPickaxeAsync(
                    new()
                    {
                        amount = amount,
                        reason = reason,
                        idempotencyKey = PurseCalls.KeyOf("hm:grant:" + reason),
                    },
                    default
                )
            );

    public Task<bool> Advance(int amount, string reason) =>
        amount < 1
            ? Task.FromResult(true)
            : Change(
                isForced: false,
                Stones.HiddenMineAdvanceFloorAsync(
                    new()
                    {
                        amount = amount,
                        reason = reason,
                        idempotencyKey = PurseCalls.KeyOf("hm:advance:" + reason),
                    },
                    default
                )
            );

    /// <summary>What this device knows of the mine.</summary>
    static HiddenMineSeedIfEmptyRequest Known()
    {
        LocalData own = SaveLoadDataManager.Instance.Local;
        return new()
        {
            floorProgress = Depth.Floors,
            goldenPickaxe = Math.Min(Pickaxes.Count, MineRules.MostPickaxes),
            goldenPickaxeRegenTimer = (int)Math.Clamp(own.hiddenMinePickaxeRegenTimer, 0, MineRules.SecondsForPickaxe),
            lastSaveTimeTicks =
                own.hiddenMinePickaxeLastTicks > 0
                    ? own.hiddenMinePickaxeLastTicks
                    : DateTimeOffset.FromUnixTimeMilliseconds(DailyResetPolicy.NowUtcMs).UtcTicks,
            idempotencyKey = "hm:seed:" + AuthRuntimeContext.Uid,
        };
    }

    async Task<bool> Ask()
    {
        HiddenMineStateResponse? told = (await BackendClient.Ask(Stones.HiddenMineGetStateAsync(default))).Granted;
        if (told is { seeded: false } && !_isSeeded)
        {
            _isSeeded = true;
            told = (await BackendClient.Ask(Stones.HiddenMineSeedIfEmptyAsync(Known(), default))).Granted;
        }
        Take(told, isForced: false);
        return told is not null;
    }

    async Task<bool> Change(bool isForced, Task<HiddenMineStateResponse> ask)
    {
        HiddenMineStateResponse? told = (await BackendClient.Ask(ask)).Granted;
        Take(told, isForced);
        return told is not null;
    }
}
