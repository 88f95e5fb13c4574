using Engine;
using OutGame.Backend;

/// <summary>
/// The pieces of the week, of which the player may choose one after many draws. Shows how long they stay, and the
/// button to choose as soon as he may.
/// </summary>
public sealed class WeeklyPieceOffer : Component
{
    public required EquipmentSlotUI[] pieces;
    public required Button choose;
    public required Text remainTime;

    IReadOnlyList<int>? _shown;

    public static ChoiceWeeks Weeks => SummonCalls.Odds.choice;

    EndClock WeekClock => field ??= new(remainTime);

    static DrawCount Draws => GachaManager.Instance.ToChoice;

    /// <summary>Shows pieces as a preview, without the actions for equipment that the player owns.</summary>
    public static void Fill(IReadOnlyList<EquipmentSlotUI> slots, IReadOnlyList<int> items)
    {
        for (int i = 0; i < slots.Count; i++)
        {
            EquipmentItem? item = i < items.Count ? SummonCalls.PieceOf(items[i]) : null;
            slots[i].SetShowActionsOnInfoPopup(false);
            if (item is null)
                slots[i].SetEmpty();
            else
                slots[i].SetupPreview(new(item), isMergeContext: false);
        }
    }

    protected override void Created() => choose.Authored += static () => Popups.Get<WeeklyPiecePopup>().Open();

    protected override void Enabled()
    {
        Draws.Changed += Show;
        ShowWeek();
        Show(Draws.Count, Draws.Target);
    }

    protected override void Disabled() => Draws.Changed -= Show;

    protected override void Update()
    {
        if (WeekClock.Look(Clock))
            ShowWeek();
    }

    void ShowWeek()
    {
        long now = DailyResetPolicy.NowUtcMs;
        WeekClock.Show(Weeks.EndOf(now));
        IReadOnlyList<int> items = Weeks.At(now);
        if (items == _shown)
            return;
        _shown = items;
        Fill(pieces, items);
    }

    void Show(int count, int target) => choose.Object.IsOn = WeeklyChoice.IsEarned;
}
