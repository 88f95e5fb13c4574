/*
 * Keeps the border's slot in step with the current season, the player's keys and the clock. Every
 * change leads to Refresh, which decides whether the slot is there and, with a season, redraws its
 * state, time and boss. Refresh runs when the component is enabled, on a new overview, on a
 * changed number of keys and when the end clock calls for it. A tap checks the season once more
 * before the popup opens. The handlers on the shared services are attached in Enabled and must be
 * removed in Disabled.
 */
using Audio.SFX;
using Engine;

/// <summary>
/// The border in the list of special modes. It is only there during a season, and a tap opens the
/// <see cref="BorderBlockadePopup"/>.
/// </summary>
public sealed class RaidSeasonWindow : Component
{
    public required Box slot;
    public required Button slotButton;
    public required ModeScene scene;
    public required ModeState state;
    public required FigureImage seasonSlotBossImage;
    public required Text remainTimeText,
        costText;
    public required Image price;
    public required Picture payable,
        spent;

    EndClock EndClock => field ??= new(remainTimeText, hasSign: true);

    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    public void Refresh()
    {
        BorderBlockadeSeasonStatus? season = Raid.CurrentSeason;
        // A season whose entry is closed hides the slot as well, though the rest below is still
        // brought up to date.
        slot.Object.IsOn = season is not null && !Raid.IsSeasonEntryClosed(season);
        if (season is null)
            return;
        ShowState(season);
        EndClock.Show(season.endsAtUtcMs);
        if (
            Raid.Registry.TryGet(season.clientConfigId, out BorderBlockadeSeasonConfig? config)
            && config.presentation?.slotBossImage is { } boss
            && boss != seasonSlotBossImage.picture
        )
        {
            // Reached only with a picture that differs from the present one; otherwise each
            // refresh would start the idle animation over.
            seasonSlotBossImage.picture = boss;
            seasonSlotBossImage.Play("idle");
        }
    }

    /// <summary>Shows whether the border is unlocked, the player's best score, and whether he has a key.</summary>
    void ShowState(BorderBlockadeSeasonStatus season)
    {
        bool isOpen = ModeUnlocks.IsOpen(GameModeType.BorderBlockade),
            hasKeys = RaidStart.HasKeys;
        slotButton.isPressable = isOpen;
        // The lock comes before the keys: a locked border is at night even if the player has keys.
        // Unlocked, it is day with a key and dusk without.
        scene.Show(
            !isOpen ? ModeScene.Light.Night
            : hasKeys ? ModeScene.Light.Day
            : ModeScene.Light.Dusk
        );
        // No stored score counts as 0, which hides the state of an unlocked border on the next
        // line.
        long best = SaveLoadDataManager.Instance.Raids.HighestOf(season.eventId) ?? 0;
        state.Object.IsOn = !isOpen || best > 0;
        // A locked border shows the condition for unlocking it in the place of the score.
        state.Show(isOpen, () =>
            isOpen ? ResultNumbers.Grouped(best) : ModeUnlocks.Condition(GameModeType.BorderBlockade)
        );
        price.Object.IsOn = isOpen;
        price.picture = hasKeys ? payable : spent;
        KeysLeft.Show(costText, GameModeType.BorderBlockade, hasKeys);
    }

    protected override void Created() =>
        slotButton.Clicked += () =>
        {
            // The season may have ended since this was last refreshed.
            if (Raid.IsSeasonEntryClosed(Raid.CurrentSeason))
            {
                // Redraws the slot from the season known now, and the popup stays closed. A newer
                // overview comes back to Refresh through OverviewChanged.
                Refresh();
                Raid.RefreshOverviewAfterBoundary();
                return;
            }
            Sfx.Play(SfxId.UI_PopupSmallOpen);
            Popups.Open<BorderBlockadePopup>();
        };

    protected override void Enabled()
    {
        Raid.OverviewChanged += OverviewChanged;
        UserCurrencyManager.Instance.OnDimensionKeyChanged += KeysChanged;
        // Catches up with whatever changed while the handlers were detached. They are attached
        // before the warmup, so an overview that it brings isn't missed.
        Refresh();
        Raid.WarmupOverview();
    }

    protected override void Update()
    {
        // When Look returns true, the full refresh checks again whether the entry is closed, so
        // the slot can vanish without word from the server.
        if (EndClock.Look(Clock))
            Refresh();
    }

    protected override void Disabled()
    {
        Raid.OverviewChanged -= OverviewChanged;
        UserCurrencyManager.Instance.OnDimensionKeyChanged -= KeysChanged;
    }

    void OverviewChanged(BorderBlockadeGetActiveEventsResponse overview) => Refresh();

    /// <summary>
    /// The count is ignored, because ShowState asks RaidStart.HasKeys itself.
    /// </summary>
    void KeysChanged(int count) => Refresh();
}
