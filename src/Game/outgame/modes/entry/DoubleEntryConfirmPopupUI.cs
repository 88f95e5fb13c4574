using Engine;
using OutGame.Ads;
using static EventModeData;

/// <summary>
/// The entry popup of modes that cost keys. They can be entered for several times their rewards, and a level that was
/// won before can be taken without playing.
/// </summary>
public partial class DoubleEntryConfirmPopupUI : EventModeConfirmPopupUI
{
    public required SteppedValue stake;
    public required Toggle sweep;
    public required Box sweepBox;
    public required Text sweepText;

    /// <summary>The stake: how many times the reward.</summary>
    int _times = 1;

    /// <summary>The entry for which the stake was chosen. Opened with the same one again, the popup keeps it.</summary>
    ModeBannerEntry? _stakeOf;

    /// <summary>The keys are spent, and today's free entry is left. It pays only the plain reward.</summary>
    bool IsFree =>
        GetEntryPhaseForMode(CurrentEntry.mode) == SpecialDungeonEntryPhase.AdEntry && !(sweep.isSet && IsSweepUnheard);

    /// <inheritdoc cref="ModeSweep.IsUnheard"/>
    bool IsSweepUnheard => ModeSweep.IsUnheard(CurrentEntry.mode, ChosenLevel, _times);

    protected override ModeEntryWish Wish => new(CurrentEntry, ChosenLevel, IsFree ? 1 : _times, IsFree);

    protected override void Created()
    {
        base.Created();
        stake.Stepped += StepStake;
        sweep.Changed += _ => Refresh();
    }

    protected override void Enabled()
    {
        base.Enabled();
        ReadKeys().Watch("reading the keys");
    }

    protected override void EnsureRuntimeBindings()
    {
        if (_stakeOf != CurrentEntry)
            _times = 1;
        _stakeOf = CurrentEntry;
        sweep.Set(false, tell: false);
    }

    protected override void OnWireAdditionalButtons()
    {
        stake.value.Value = $"x{Wish.Multiplier}";
        stake.Offer(hasLess: !IsFree, hasMore: !IsFree, IsProcessingConfirm);
        bool canSweep = ModeSweep.CanTake(CurrentEntry.mode, ChosenLevel, IsSweepUnheard);
        sweep.Object.IsOn = canSweep || GetEntryPhaseForMode(CurrentEntry.mode) == SpecialDungeonEntryPhase.KeyEntry;
        sweepBox.Object.IsOn = canSweep;
        sweepText.Show(canSweep ? "modes.sweep_choice" : "modes.sweep_later");
        if (!canSweep)
            sweep.Set(false);
        sweep.isPressable = canSweep && !IsProcessingConfirm;
    }

    protected override void RefreshSpecialDungeonEntryButtons()
    {
        ShowConfirm(sweep.isSet && IsSweepUnheard ? null : Wish.Price.Shortage);
        if (sweep.isSet)
            confirmText.Show("modes.sweep_for", KeyIcon, Wish.Price.Keys, SweepPopup.Due);
    }

    protected override void OnConfirmClicked()
    {
        ModeEntryWish wish = Wish;
        if (sweep.isSet)
            ModeSweep.Ask(wish);
        else if (wish.IsFree)
            EnterForAd(wish).Watch("entering a dungeon for an advertisement");
        else
            Enter(wish);
    }

    async Task EnterForAd(ModeEntryWish wish)
    {
        // He has watched one for an entry whose answer was lost. It is asked for again, and needs no second one.
        bool isWatched =
            EventAttemptPendingStore.NewestOf(wish.Mode) is
            { entryViaDailyAdSlot: true, State: EntryState.Wished, IsOfThisStart: true };
        if (isWatched || await AdsManager.Earn(AdPlacement.EventModeEntry))
            Enter(wish);
    }

    /// <summary>One step above the highest stake is the lowest one, and the other way round.</summary>
    void StepStake(int by)
    {
        const int Most = ModeEntry.HighestMultiplier;
        _times = (_times - 1 + by + Most) % Most + 1;
        Refresh();
        stake.Slide(by);
    }

    /// <summary>The highest stake is cheaper until today's free entry is used, perhaps on another device.</summary>
    async Task ReadKeys()
    {
        if (!IsProcessingConfirm)
            await UnsettledEntries.NeverPlayed();
        bool isTold = await UserCurrencyManager.Instance.RefreshKeysFromCloudAsync(showLoading: false);
        if (isTold && IsAlive && IsOpen)
            Refresh();
    }
}
