using Engine;

/// <summary>
/// The board of daily gifts. A lantern for each day hangs above, and today's gift is also shown large in one below. The
/// <see cref="DailyGiftPopupController"/> decides what can be taken.
/// </summary>
public sealed class DailyGiftPopup : PopupUI
{
    public required GiftWeek[] weeks;
    public required Text words,
        amount,
        dayLimitText,
        skipText;
    public required Button skipButton,
        today;
    public required Image gift,
        lantern,
        warmth,
        rays;
    public required SceneObject gleams;

    /// <summary>Holds each <see cref="GiftHost"/>. A season gets the first one that fits.</summary>
    public required Box seat;

    /// <summary>Darkens a gift that comes later.</summary>
    public required Color dusk;

    GiftHost _host = null!; // Seated before anything is told.

    public DailyGiftPopupController Controller => Object.Need<DailyGiftPopupController>();

    /// <summary>The lanterns in the order of days. There are more than some seasons need.</summary>
    public IEnumerable<DailyGiftSlot> daySlots => weeks.SelectMany(static week => week.slots);

    /// <summary>
    /// Whether a lantern is being lit after its gift was taken. The board closes by itself afterwards.
    /// </summary>
    public bool IsInMotion => daySlots.Any(static day => day.IsInMotion);

    /// <summary>Shows who brings the gifts of that season.</summary>
    public void Seat(string season)
    {
        List<GiftHost> hosts = [];
        seat.Object.GetAllInChildren(hosts, alsoInactive: true);
        _host = hosts.First(host => host.Fits(season));
        foreach (GiftHost host in hosts)
            host.Object.IsOn = host == _host;
        (warmth.tint, rays.tint) = (_host.warmth, _host.rays);
    }

    /// <summary>
    /// Tells in words what there is today and tomorrow, and puts the next gift into the large lantern.
    /// </summary>
    /// <param name="now">Null when today's gift was taken.</param>
    /// <param name="tomorrow">Null when no gift follows.</param>
    /// <param name="number">Which gift today's is, from 1.</param>
    /// <param name="end">The last day of the season; null when it isn't known.</param>
    public void Tell(DailyGiftSlot? now, DailyGiftSlot? tomorrow, int number, DateTime? end)
    {
        ShowGift(now ?? tomorrow ?? daySlots.First(), now is not null);
        words.WriteBy(() =>
        {
            Texts texts = Game.Of<Texts>();
            string told = now is null ? texts.Get("gift.taken") : _host.Say(number);
            if (tomorrow?.Reward is not { } next)
                return told;
            string sign = next.itemIcon is { } icon ? $"<sprite={icon.Name}>" : "";
            return $"{told}\n{texts.Format("gift.tomorrow", sign, tomorrow.rewardAmount)}";
        });
        dayLimitText.Object.IsOn = end is not null;
        dayLimitText.Show("gift.until", end);
    }

    public override void GoBack()
    {
        if (!IsInMotion)
            Close();
    }

    protected override void OnOpen() => HideLocation(true);

    protected override void Dismissed() => HideLocation(false);

    /// <param name="isToday">Otherwise the gift comes later, and is darkened.</param>
    void ShowGift(DailyGiftSlot day, bool isToday)
    {
        gift.picture = day.itemIcon.picture;
        amount.Value = day.amountText.Value;
        lantern.tint = gift.tint = isToday ? Color.White : dusk;
        rays.Object.IsOn = gleams.IsOn = today.isPressable = isToday;
        skipText.Show(isToday ? "quests.claim" : "gift.close");
    }

    static void HideLocation(bool isHidden) =>
        TransitionCanvasManager.InstanceOrNone?.SetLocationTextGroupCanvasHiddenForDailyGiftPopup(isHidden);
}
