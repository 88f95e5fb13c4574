using Engine;

/// <summary>The door of one guest, with its name or the time that it still has.</summary>
public sealed class CampGuestDoor : Component
{
    public required FixedCanvasButtonBehaviour button;
    public required Image icon;
    public required Text label;
    public required Group group;
    public required TextStyle name,
        time;

    /// <summary>Of the time, on a day on which he won't be asked again.</summary>
    public required Color reminder;

    TimeLeft? _left;

    public CampGuest? Guest { get; private set; }

    /// <summary>Offers show their time in place of a name, once he has looked at them.</summary>
    bool IsTimed => Guest is { Subject: CampGuest.Kind.Offer, IsNew: false, EndsAtUtcMs: > 0 };

    /// <summary>Without a guest its place stays free.</summary>
    public void Show(CampGuest? guest, long nowUtcMs)
    {
        group.alpha = guest is null ? 0 : 1;
        group.isLocked = guest is null;
        group.letsThrough = guest is null;
        Guest = guest;
        if (guest is null)
            return;
        icon.picture = guest.Icon;
        _left = null;
        // Demos find it by that in every window.
        Object.Name = $"guest {guest.Subject}";
        button.SetPinVisible(guest.HasNews);
        label.style = IsTimed ? time : name;
        label.color = null;
        // Its title comes from the server: signs in it are no marks of ours.
        label.isPlain = !IsTimed;
        if (guest.IsNew)
            label.Show("camp.new");
        else if (!IsTimed)
            label.Value = guest.Title;
        Count(nowUtcMs);
        guest.Seen?.Invoke();
    }

    public void Count(long nowUtcMs)
    {
        if (Guest is not { } guest || !IsTimed)
            return;
        TimeLeft left = new(guest.EndsAtUtcMs - nowUtcMs);
        if (left == _left)
            return;
        _left = left;
        label.color = guest.SilencedOn == DailyResetPolicy.DayKey() ? reminder : null;
        label.WriteBy(left.ToString);
    }
}
