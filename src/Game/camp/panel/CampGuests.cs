using System.Collections;
using Engine;

/// <summary>The column of what is in the camp for a while. Whoever's time is over leaves at once.</summary>
public sealed class CampGuests : Component
{
    const float MostSeconds = 1, LeastSeconds = 0.05f;

    public required Template door;
    public required Box guestList;

    readonly List<CampGuestDoor> _doors = [];

    static CampGuestList Known => Game.Own<CampGuestList>();
    static long Now => DailyResetPolicy.NowUtcMs;

    public void Refresh()
    {
        long now = Now;
        List<CampGuest> present = Known.Present(now);
        while (_doors.Count < present.Count) _doors.Add(Make());
        for (int i = 0; i < _doors.Count; i++)
        {
            _doors[i].Object.IsOn = i < present.Count;
            if (i < present.Count) _doors[i].Show(present[i], now);
        }
    }

    protected override void Enabled()
    {
        Known.Changed += Refresh;
        Refresh();
        Run(Co_Count());
    }

    protected override void Disabled() => Known.Changed -= Refresh;

    CampGuestDoor Make()
    {
        SceneObject made = door.Make().Object;
        CampGuestDoor guest = made.Get<CampGuestDoor>()!; // Part of that template.
        made.SetParent(guestList.Object);
        guest.button.button!.Clicked += () => Open(guest.Guest); // As above.
        return guest;
    }

    void Open(CampGuest? guest)
    {
        // The tap may come in the very moment in which it goes.
        if (guest is null || guest.HasEnded(Now)) Refresh();
        else guest.Open();
    }

    IEnumerator Co_Count()
    {
        for (; ; )
        {
            long now = Now, next = long.MaxValue;
            bool hasEnded = false;
            foreach (CampGuestDoor one in _doors)
            {
                if (!one.Object.IsOn || one.Guest is not { } guest) continue;
                one.Count(now);
                hasEnded |= guest.HasEnded(now);
                if (guest.EndsAtUtcMs > now) next = Math.Min(next, guest.EndsAtUtcMs - now);
            }
            if (hasEnded) Refresh();
            yield return Wait.RealSeconds(Math.Clamp(next / 1000f, LeastSeconds, MostSeconds));
        }
    }
}
