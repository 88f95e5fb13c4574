using Engine;
using static GachaManager;

namespace OutGame.Backend;

/// <summary>The box that costs nothing: a few times a day, with a rest in between.</summary>
public sealed class DailyFreeBoxes : IShopPart, IFreeGift
{
    readonly ReadEachDay<FreeGachaStatusDto> _status;

    /// <summary>When the box was opened last, in milliseconds since 1970. Ages ago for one that never was.</summary>
    long _openedMs;
    int _restSeconds;

    public DailyFreeBoxes() => _status = new(GameDays.ShopHour, static () => ReadStatus(isForced: true), Take);

    public ShopTab Page => ShopTab.Summon;

    /// <summary>Whether a box can be opened today, for an advertisement at least.</summary>
    public bool IsWaiting => IsKnown && LeftToday > 0;
    public bool IsKnown { get; private set; }
    public int OpenedToday { get; private set; }
    public int LeftToday => Math.Max(0, UserCurrencyManager.Rules.freeBoxesADay - OpenedToday);

    /// <summary>How long the box still rests. 0 when it can be opened, or nobody knows.</summary>
    public double SecondsLeft =>
        IsKnown ? Math.Max(0, _restSeconds - (DailyResetPolicy.NowUtcMs - _openedMs) / 1000.0) : 0;

    public event Action? Changed;

    public Task Read() => _status.Read();

    Task IShopPart.ReadForCamp(bool isForced) => Read();

    public void Look(Clock clock) => _status.Look(clock);

    /// <summary>
    /// Notes that a box is being opened. Until the server has said what is left, nobody can open another.
    /// </summary>
    public void Doubt()
    {
        IsKnown = false;
        Changed.Tell("shop");
    }

    public void Forget()
    {
        OpenedToday = 0;
        _status.Forget();
        Doubt();
    }

    /// <summary>
    /// Reads when the box opens next, and brings the counts towards guaranteed pieces into the save. Null without an
    /// answer.
    /// </summary>
    /// <param name="isForced">False takes an answer of the last minute.</param>
    public static async Task<FreeGachaStatusDto?> ReadStatus(bool isForced)
    {
        ServerAnswer<GachaFreeStatusResponse> answer = await BackendClient.Ask(
            BackendClients.Gacha.GetFreeStatusAsync(isForced, CancellationToken.None)
        );
        if (answer.Said is not { } told)
            return null;
        FreeGachaStatusDto status = StatusOf(told);
        GachaManager summons = GachaManager.Instance;
        summons.ToSure.Take(status.EquipmentPityCount, status.EquipmentPityTarget);
        summons.ToChoice.Take(status.EquipmentPickupEventCount, status.EquipmentPickupEventTarget);
        SaveLoadDataManager.Instance.ApplyEquipmentPaidRollLifetimeCountServerCache(
            status.EquipmentPaidRollLifetimeCount,
            save: false
        );
        PassService.InvalidateCachesForEquipmentDrawProgress();
        return status;
    }

    /// <summary>Fills in the game's own numbers where the server tells none.</summary>
    static FreeGachaStatusDto StatusOf(GachaFreeStatusResponse told) =>
        new()
        {
            LastFreeGachaTimeTicks =
                told.lastFreeGachaAtMs < 1
                    ? 0
                    : DateTimeOffset.FromUnixTimeMilliseconds(told.lastFreeGachaAtMs).UtcTicks,
            RemainingSeconds = Math.Max(0, (told.nextFreeAvailableAtMs - DailyResetPolicy.NowUtcMs) / 1000.0),
            CooldownSeconds =
                told.cooldownSeconds > 0
                    ? told.cooldownSeconds
                    : (int)Math.Max(0, (told.nextFreeAvailableAtMs - told.lastFreeGachaAtMs) / 1000),
            OpensUsedToday = Math.Max(0, told.opensUsedToday),
            OpensRemainingToday = told.opensRemainingToday,
            EquipmentPityCount = told.equipmentPityCount,
            EquipmentPityTarget = told.equipmentPityTarget < 1 ? SummonCalls.Odds.sureAfter : told.equipmentPityTarget,
            EquipmentPickupEventCount = told.equipmentPickupEventCount,
            EquipmentPickupEventTarget =
                told.equipmentPickupEventTarget < 1 ? SummonCalls.Odds.choiceAfter : told.equipmentPickupEventTarget,
            EquipmentPaidRollLifetimeCount = told.equipmentPaidRollLifetimeCount,
        };

    void Take(FreeGachaStatusDto told)
    {
        _openedMs = new DateTimeOffset(told.LastFreeGachaTimeTicks, TimeSpan.Zero).ToUnixTimeMilliseconds();
        OpenedToday = told.OpensUsedToday;
        _restSeconds =
            told.CooldownSeconds > 0
                ? told.CooldownSeconds
                : (int)TimeSpan.FromHours(UserCurrencyManager.Rules.freeBoxRestHours).TotalSeconds;
        IsKnown = true;
        Changed.Tell("shop");
    }
}
