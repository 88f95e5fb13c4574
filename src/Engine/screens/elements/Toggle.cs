namespace Engine;

/// <summary>On or off. One of many switches the others off.</summary>
public sealed class Toggle : Touchable
{
    public bool isSet;

    /// <summary>Seen while it is on.</summary>
    public required Box mark;

    /// <summary>All that lies below its parent are toggles, and exactly one of them is on.</summary>
    public bool isOneOfMany;

    public event Action<bool>? Changed;

    /// <summary>Raised when the player taps it, and not when code sets it.</summary>
    public event Action? Tapped;

    public void Set(bool value, bool tell = true)
    {
        if (isSet == value)
            return;
        isSet = mark.Object.IsOn = value;
        if (value && isOneOfMany)
            foreach (SceneObject other in Object.Parent!.Children) // One of many has a parent.
                if (other != Object)
                    other.Need<Toggle>().Set(false, tell);
        if (tell)
            Changed.Tell(value, "screen", this);
    }

    /// <summary>As if tapped, unless it is locked.</summary>
    public void Press()
    {
        if (!CanBePressed || (isOneOfMany && isSet))
            return;
        Tapped.Tell("screen", this);
        Set(!isSet);
    }

    protected override void Enabled() => mark.Object.IsOn = isSet;

    protected override void Click(Pointer pointer) => Press();
}
