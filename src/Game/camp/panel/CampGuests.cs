using System.Collections;
using Engine;

/// <summary>
/// The column with the doors of the camp's guests. A guest whose time is over leaves at once. In a narrow window each
/// kind has one place, which stays where it is when others come or go. A new guest stands there, or else the one who
/// leaves first; the others wait in the drawer.
/// </summary>
public sealed class CampGuests : Component
{
    const float MostSeconds = 1,
        LeastSeconds = 0.05f;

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
        int used = 0;
        foreach (CampGuest.Kind kind in _isWide ? [] : _places)
        {
            CampGuest? first = present
                .Where(guest => guest.Subject == kind)
                .MinBy(static guest =>
                    guest.IsNew ? 0
                    : guest.EndsAtUtcMs > 0 ? guest.EndsAtUtcMs
                    : long.MaxValue
                );
            Put(first, guestList);
            if (first is not null)
                present.Remove(first);
        }
        foreach (CampGuest guest in present)
            Put(guest, _isWide ? guestList : drawer.items);
        for (int i = used; i < _doors.Count; i++)
        {
            // Its guest may have another door now, and the drawer would take him for two.
            _doors[i].Show(null, now);
            _doors[i].Object.IsOn = false;
        }
        drawer.Refresh();
        foreach (CampGuest guest in ended)
            guest.Ended?.Invoke();

        void Put(CampGuest? guest, Box where)
        {
            if (used == _doors.Count)
                _doors.Add(Make());
            CampGuestDoor place = _doors[used++];
            // Also one that lies there already, or it would stand before those that come back from the drawer.
            place.Object.SetParent(where.Object);
            place.Object.IsOn = true;
            place.Show(guest, now);
        }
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

    CampGuestDoor Make()
    {
        CampGuestDoor guest = door.Make().Object.Need<CampGuestDoor>();
        guest.button.button.Clicked += () => Open(guest.Guest);
        return guest;
    }

    void Open(CampGuest? guest)
    {
        // The tap may come in the very moment in which the guest leaves.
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
            float untilNext = MostSeconds;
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
            yield return Wait.RealSeconds(Math.Max(untilNext, LeastSeconds));
        }
    }
}
