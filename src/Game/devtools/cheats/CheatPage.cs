using Engine;

/// <summary>
/// One page of the developer panel. It is written anew after each press and several times a second, so its values are
/// always up to date. While the panel is closed, it remembers what was chosen and typed there.
/// </summary>
public abstract class CheatPage : Component
{
    public abstract CheatCategory Category { get; }

    public abstract void Write(CheatPanel panel);

    /// <summary>
    /// Called when the page is opened. Lists are gathered here and not in <see cref="Write"/>, which runs all the time.
    /// </summary>
    public virtual void Load() { }

    /// <summary>Called when the page is no longer shown.</summary>
    public virtual void Leave() { }

    /// <summary>Called for keys that the panel itself doesn't need, unless a text field is being written in.</summary>
    public virtual void Press(Key key) { }
}
