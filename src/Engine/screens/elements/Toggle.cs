namespace Engine;

/// <summary>On or off. One of a group switches the others off.</summary>
public sealed class Toggle : Touchable
{
    public bool isSet;

    /// <summary>Seen while it is on.</summary>
    public required Box mark;

    /// <summary>Toggles below the same parent with the same word: exactly one of them is on.</summary>
    public string? group;

    public event Action<bool>? Changed;

    /// <summary>Raised when the player taps it, and not when code sets it.</summary>
    public event Action? Tapped;

    public void Set(bool value, bool tell = true)
    {
        if (isSet == value)
            return;
        isSet = mark.Object.IsOn = value;
        if (value && group is not null)
            foreach (SceneObject other in Object.Parent!.Children) // A group lies below one parent.
                if (other != Object && other.Get<Toggle>() is { } toggle && toggle.group == group)
                    toggle.Set(false, tell);
        if (tell)
            Changed.Tell(value, "screen", this);
    }

    /// <summary>As if tapped, unless it is locked.</summary>
    public void Press()
    {
        if (!CanBePressed || (group is not null && isSet))
            return;
        Tapped.Tell("screen", this);
        Set(!isSet);
    }

    protected override void Enabled() => mark.Object.IsOn = isSet;

    protected override void Click(Pointer pointer) => Press();
}
