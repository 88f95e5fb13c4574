using Engine;
using OutGame.Backend;

/// <summary>What the server says of the hidden mine: when it is asked, and what of its answer counts.</summary>
sealed class MineNews
{
    static readonly IReadOnlyList<int> _patienceSeconds = [5, 15, 60];

    ItemMutationJournal.Scope? _asking;
    /// <summary>Who has told the server of his mine, or tried to.</summary>
    string _seededUid = "";
    double _notBefore;
    int _failures;
    bool _looksAgain;

    static IStoneBackendClient Stones => BackendClients.Stone;
    static GoldenPickaxes Pickaxes => Game.Own<GoldenPickaxes>();
    static MineDepth Depth => Game.Own<MineDepth>();
    static Clock Clock => Game.Current.Clock;

    /// <summary>Something that the server said could not count yet.</summary>
    public void LookAgain() => _looksAgain = true;

    public void ReadWhenDue()
    {
        if (!Clock.IsRealOver(_notBefore) || _asking is { IsCurrent: true }) return;
        if (!_looksAgain && (Pickaxes.Count >= MineRules.MostPickaxes || Pickaxes.SecondsToNext > 0)) return;
        _notBefore = Clock.RealTime + 1;
        if (!GoldenPickaxes.HasUntold) Read().Watch("reading the hidden mine");
    }

    public async Task Read()
    {
        ItemMutationJournal.Scope scope = ItemMutationJournal.Capture();
        if (!scope.IsValid || _asking is { IsCurrent: true }) return;
        (_asking, _looksAgain) = (scope, false);
        bool isAnswered = false;
        try { isAnswered = await Ask(scope); }
        catch (Exception problem) when (problem is BackendApiException or BackendCallException) { Log.Warning($"[HiddenMine] GetState failed: {problem.GetType().Name}: {problem.Message}"); }
        finally
        {
            if (_asking == scope) _asking = null;
            _failures = isAnswered ? 0 : _failures + 1;
            // Without a line it would be asked in every step.
            if (!isAnswered) _notBefore = Clock.RealTime + _patienceSeconds[Math.Min(_failures, _patienceSeconds.Count) - 1];
        }
    }

    public void Take(HiddenMineStateResponse? told, bool isForced)
    {
        if (told is null || SaveLoadDataManager.InstanceOrNone is not { } save) return;
        Depth.Take(told.floorProgress);
        if (!Pickaxes.Take(told, isForced)) LookAgain();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
    }

    public Task<bool> Grant(int amount, string reason) =>
        amount < 1 ? Task.FromResult(true) : Change("GrantPickaxe", isForced: true, () => Stones.HiddenMineGrantPickaxeAsync(new() { amount = amount, reason = reason, idempotencyKey = PurseCalls.KeyOf("hm:grant:" + reason) }, default));

    public Task<bool> Advance(int amount, string reason) =>
        amount < 1 ? Task.FromResult(true) : Change("AdvanceFloor", isForced: false, () => Stones.HiddenMineAdvanceFloorAsync(new() { amount = amount, reason = reason, idempotencyKey = PurseCalls.KeyOf("hm:advance:" + reason) }, default));

    async Task<bool> Ask(ItemMutationJournal.Scope scope)
    {
        HiddenMineStateResponse told = await Stones.HiddenMineGetStateAsync(default);
        if (!scope.IsCurrent) return false;
        if (!told.seeded && _seededUid != scope.Uid && SaveLoadDataManager.InstanceOrNone?.Local is { } own)
        {
            _seededUid = scope.Uid ?? "";
            told = await Stones.HiddenMineSeedIfEmptyAsync(new()
            {
                floorProgress = Depth.Floors, goldenPickaxe = Math.Min(Pickaxes.Count, MineRules.MostPickaxes), goldenPickaxeRegenTimer = (int)Math.Clamp(own.hiddenMinePickaxeRegenTimer, 0, MineRules.SecondsForPickaxe),
                lastSaveTimeTicks = own.hiddenMinePickaxeLastTicks > 0 ? own.hiddenMinePickaxeLastTicks : DateTimeOffset.FromUnixTimeMilliseconds(DailyResetPolicy.NowUtcMs).UtcTicks, idempotencyKey = "hm:seed:" + scope.Uid,
            }, default);
            if (!scope.IsCurrent) return false;
        }
        if (told.ok) Take(told, isForced: false);
        return told.ok;
    }

    async Task<bool> Change(string name, bool isForced, Func<Task<HiddenMineStateResponse>> ask)
    {
        ItemMutationJournal.Scope scope = ItemMutationJournal.Capture();
        try
        {
            HiddenMineStateResponse told = await ask();
            if (!scope.IsCurrent) return false;
            if (told.ok) Take(told, isForced);
            else Log.Warning($"[HiddenMine] {name} rejected error={told.error}");
            return told.ok;
        }
        catch (Exception problem) when (problem is BackendApiException or BackendCallException)
        {
            Log.Warning($"[HiddenMine] {name} failed: {problem.GetType().Name}: {problem.Message}");
            return false;
        }
    }
}
