using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>The door of one guest, with its title or the time left.</summary>
public sealed class CampGuestDoor : Component
{
    public required FixedCanvasButtonBehaviour button;
    public required Image icon;
    public required Text label;
    public required Group group;
    public required TextStyle name,
        time;

    /// <summary>The colour of the time left on the day of <see cref="CampGuest.SilencedOn"/>.</summary>
    public required Color reminder;

    TimeLeft? _left;

    public CampGuest? Guest { get; private set; }

    /// <summary>Offers show the time left in place of a title, once the player has looked at them.</summary>
    [MemberNotNullWhen(true, nameof(Guest))]
    bool IsTimed => Guest is { Subject: CampGuest.Kind.Offer, IsNew: false, EndsAtUtcMs: > 0 };

    /// <summary>Without a guest the door is invisible, but keeps its place.</summary>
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
        // Demos find the door by this name, in a window of any size.
        Object.Name = $"guest {guest.Subject}";
        button.SetPinVisible(guest.HasNews);
        label.style = IsTimed ? time : name;
        label.color = null;
        // The title comes from the server, so nothing in it may be read as markup.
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
        if (!IsTimed)
            return;
        TimeLeft left = new(Guest.EndsAtUtcMs - nowUtcMs);
        if (left == _left)
            return;
        _left = left;
        label.color = Guest.SilencedOn == DailyResetPolicy.DayKey() ? reminder : null;
        label.WriteBy(left.ToString);
    }
}
