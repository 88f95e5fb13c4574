using Engine;

/// <summary>The door of one guest, with its name or the time that it still has.</summary>
public sealed class CampGuestDoor : Component
{
    static readonly Color _reminder = new(1, 96 / 255f, 64 / 255f);

    public required FixedCanvasButtonBehaviour button;
    public required Image icon;
    public required Text label;
    public required Group group;
    public required TextStyle name,
        time;

    TimeLeft? _left;

    public CampGuest? Guest { get; private set; }

    /// <summary>Without a guest its place stays free.</summary>
    public void Show(CampGuest? guest, long nowUtcMs)
    {
        group.alpha = guest is null ? 0 : 1;
        group.isLocked = guest is null;
        group.letsThrough = guest is null;
        if (guest is null)
        {
            Guest = null;
            return;
        }
        Guest = guest;
        icon.picture = guest.Icon;
        _left = null;
        // Demos find it by that in every window.
        Object.Name = $"guest {guest.Subject}";
        button.SetPinVisible(guest.HasNews);
        bool isTimed = guest is { Subject: CampGuest.Kind.Offer, IsNew: false, EndsAtUtcMs: > 0 };
        label.style = isTimed ? time : name;
        label.color = null;
        // Others have written it.
        label.isPlain = !isTimed;
        if (guest.IsNew)
            label.Show("camp.new");
        else if (!isTimed)
            label.Value = guest.Title;
        Count(nowUtcMs);
        guest.Seen?.Invoke();
    }

    public void Count(long nowUtcMs)
    {
        if (Guest is not { Subject: CampGuest.Kind.Offer, IsNew: false, EndsAtUtcMs: > 0 } guest)
            return;
        TimeLeft left = new(guest.EndsAtUtcMs - nowUtcMs);
        if (left == _left)
            return;
        _left = left;
        label.color = guest.SilencedOn == DailyResetPolicy.DayKey() ? _reminder : null;
        label.WriteBy(left.ToString);
    }
}
