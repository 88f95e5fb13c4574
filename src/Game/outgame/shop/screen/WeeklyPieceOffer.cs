/*
 * Shows the pieces of the current week, the time they have left, and a button to choose one once
 * enough draws are made. Update looks at the clock and changes pieces and time at most once in
 * LookSeconds, while Show handles the button alone and runs when the draw counts or the free draws
 * change. Enabled does both at once.
 */
using Engine;

/// <summary>
/// After many draws the player chooses a piece of the week. Here are those that there are, how far he is, and how long
/// they stay.
/// </summary>
public sealed class WeeklyPieceOffer : Component
{
    const int LookSeconds = 60;

    public required EquipmentSlotUI[] pieces;
    public required Button choose;
    public required Text remainTime;

    /// <summary>
    /// Compared by reference in Update, so the slots are refilled only when At returns another list
    /// object.
    /// </summary>
    IReadOnlyList<int>? _shown;
    double _nextLook;

    public static ChoiceWeeks Weeks => SummonCalls.Odds.choice;

    /// <summary>Shows pieces that nobody owns yet.</summary>
    public static void Fill(IReadOnlyList<EquipmentSlotUI> slots, IReadOnlyList<int> items)
    {
        // Every slot is written: with three slots and two items the third is emptied, as is one
        // whose id isn't equipment. Items beyond the slots are left out.
        for (int i = 0; i < slots.Count; i++)
        {
            EquipmentItem? item =
                i < items.Count ? DataManager.Instance.ItemDB.GetItemByID(items[i]) as EquipmentItem : null;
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
        GachaManager.Instance.OnEquipmentGachaPickupEventChanged += Show;
        ShopManager.Instance.OnFreeGachaStatusChanged += Show;
        // Drops what remains of the last wait, so that the Update below fills the offer straight
        // away.
        _nextLook = 0;
        Update();
        Show();
    }

    protected override void Disabled()
    {
        GachaManager.Instance.OnEquipmentGachaPickupEventChanged -= Show;
        ShopManager.Instance.OnFreeGachaStatusChanged -= Show;
    }

    protected override void Update()
    {
        if (!Clock.IsRealOver(_nextLook))
            return;
        _nextLook = Clock.RealTime + LookSeconds;
        ChoiceWeeks rules = Weeks;
        // One reading serves both At and EndOf, so the pieces and the time left belong to the same
        // moment, even at the turn of a week.
        long now = DailyResetPolicy.NowUtcMs;
        IReadOnlyList<int> items = rules.At(now);
        if (items != _shown)
        {
            _shown = items;
            Fill(pieces, items);
        }
        new TimeLeft(rules.EndOf(now) - now).Tell(remainTime);
    }

    void Show(int count, int target) => Show();

    void Show()
    {
        ServerAuthorityData counts = SaveLoadDataManager.Instance.Server;
        // The floor of 1 keeps the button hidden at zero draws while the target is still 0.
        choose.Object.IsOn = counts.equipmentPickupEventCount >= Math.Max(1, counts.equipmentPickupEventTarget);
    }
}
