using Engine;

/// <summary>
/// The board of daily gifts. A lantern for each day hangs above, and today's gift is also shown large in one below. The
/// <see cref="DailyGiftPopupController"/> decides what can be taken.
/// </summary>
public class DailyGiftPopup : PopupUI
{
    static readonly Color _dusk = Color.Parse("#8f86b8");

    public required GiftWeek[] weeks;
    public required Text words,
        amount,
        dayLimitText,
        skipText;
    public required Button skipButton,
        today;
    public required Image gift,
        lantern;
    public required SceneObject rays,
        gleams;

    public DailyGiftPopupController Controller => Object.Need<DailyGiftPopupController>();

    /// <summary>The lanterns in the order of days. There are more than some seasons need.</summary>
    public IEnumerable<DailyGiftSlot> daySlots => weeks.SelectMany(static week => week.slots);

    /// <summary>
    /// Whether a lantern is being lit after its gift was taken. The board closes by itself afterwards.
    /// </summary>
    public bool IsInMotion => daySlots.Any(static day => day.IsInMotion);

    /// <summary>Puts a gift into the large lantern: today's, or a darkened one that comes later.</summary>
    public void ShowGift(DailyGiftSlot day, bool isToday)
    {
        gift.picture = day.itemIcon.picture;
        amount.Value = day.amountText.Value;
        lantern.tint = gift.tint = isToday ? Color.White : _dusk;
        rays.IsOn = gleams.IsOn = today.isPressable = isToday;
        skipText.Show(isToday ? "quests.claim" : "gift.close");
    }

    public override void GoBack()
    {
        if (!IsInMotion)
            Close();
    }

    protected override void OnOpen() => HideLocation(true);

    protected override void OnClose() => HideLocation(false);

    protected override void Disabled()
    {
        HideLocation(false);
        base.Disabled();
    }

    static void HideLocation(bool isHidden) =>
        TransitionCanvasManager.InstanceOrNone?.SetLocationTextGroupCanvasHiddenForDailyGiftPopup(isHidden);
}
