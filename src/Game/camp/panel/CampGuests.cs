using System.Collections;
using Engine;

/// <summary>
/// The column with the doors of the camp's guests. A guest whose time is over leaves at once. In a narrow window each
/// kind has only one place, which stays free when there is no such guest. It shows a guest that is new, or else the one
/// that leaves first. The others go into the drawer.
/// </summary>
public sealed class CampGuests : Component
{
    const float LongestWaitSeconds = 1,
        ShortestWaitSeconds = 0.05f;

    /// <summary>The places of a narrow window, from above.</summary>
    static readonly IReadOnlyList<CampGuest.Kind> _places =
    [
        CampGuest.Kind.Summon,
        CampGuest.Kind.Event,
        CampGuest.Kind.Offer,
        CampGuest.Kind.Raid,
    ];

    public required Template door;
    public required Box guestList;
    public required CampDrawer drawer;

    readonly List<CampGuestDoor> _doors = [];
    bool _isWide;

    static CampGuestList Known => Game.Own<CampGuestList>();
    static long Now => DailyResetPolicy.NowUtcMs;

    public void Refresh()
    {
        long now = Now;
        List<CampGuest> ended =
        [
            .. _doors.Select(static one => one.Guest).OfType<CampGuest>().Where(guest => guest.HasEnded(now)),
        ];
        List<CampGuest> present = Known.Present(now);
        _isWide = WhenWide.IsWide(Game.Screens);
        List<CampGuest?> inColumn = _isWide ? [.. present] : [.. _places.Select(kind => FirstOf(kind, present))];
        List<CampGuest?> all =
        [
            .. inColumn,
            .. present.Except<CampGuest?>(inColumn, ReferenceEqualityComparer.Instance),
        ];
        while (_doors.Count < all.Count)
            _doors.Add(Make());
        for (int i = 0; i < all.Count; i++)
        {
            // A door that lies there already moves to the end, so that all doors end up in this order.
            _doors[i].Object.SetParent(i < inColumn.Count ? guestList.Object : drawer.items.Object);
            _doors[i].Object.IsOn = true;
            _doors[i].Show(all[i], now);
        }
        foreach (CampGuestDoor unused in _doors.Skip(all.Count))
        {
            // The guest that it showed may have another door now, and the drawer would count it twice.
            unused.Show(null, now);
            unused.Object.IsOn = false;
        }
        drawer.Refresh();
        foreach (CampGuest guest in ended)
            guest.Ended?.Invoke();
    }

    protected override void Enabled()
    {
        Known.Changed += Refresh;
        Refresh();
        Run(Co_Count());
    }

    protected override void Disabled() => Known.Changed -= Refresh;

    protected override void Update()
    {
        if (_isWide != WhenWide.IsWide(Game.Screens))
            Refresh();
    }

    /// <summary>A new guest if there is one, or else the one that leaves first.</summary>
    static CampGuest? FirstOf(CampGuest.Kind kind, List<CampGuest> present) =>
        present
            .Where(guest => guest.Subject == kind)
            .MinBy(static guest =>
                guest.IsNew ? 0
                : guest.EndsAtUtcMs > 0 ? guest.EndsAtUtcMs
                : long.MaxValue
            );

    CampGuestDoor Make()
    {
        CampGuestDoor guest = door.Make().Object.Need<CampGuestDoor>();
        guest.button.button.Clicked += () => Open(guest.Guest);
        return guest;
    }

    void Open(CampGuest? guest)
    {
        // The guest may leave in the very moment of the tap.
        if (guest is null || guest.HasEnded(Now))
            Refresh();
        else
            guest.Open();
    }

    IEnumerator Co_Count()
    {
        while (true)
        {
            long now = Now;
            bool hasOneEnded = false;
            float untilNext = LongestWaitSeconds;
            foreach (CampGuestDoor one in _doors)
            {
                if (one.Guest is not { } guest)
                    continue;
                one.Count(now);
                if (guest.HasEnded(now))
                    hasOneEnded = true;
                else if (guest.EndsAtUtcMs > 0)
                    untilNext = Math.Min(untilNext, (guest.EndsAtUtcMs - now) / 1000f);
            }
            if (hasOneEnded)
                Refresh();
            yield return Wait.RealSeconds(Math.Max(untilNext, ShortestWaitSeconds));
        }
    }
}
