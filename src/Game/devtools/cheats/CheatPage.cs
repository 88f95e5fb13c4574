using Engine;

/// <summary>
/// One page of the developer panel. It is written anew after each press and some times a second, so a value on it is
/// never old. It stays active while the panel is closed, for routines that go on.
/// </summary>
public abstract class CheatPage : Component
{
    public abstract CheatCategory Category { get; }

    public abstract void Write(CheatPanel panel);

    /// <summary>
    /// The panel opens on it, or it was chosen. Lists are gathered here and not in <see cref="Write"/>.
    /// </summary>
    public virtual void Load() { }

    /// <summary>The page is no longer seen.</summary>
    public virtual void Leave() { }

    /// <summary>Keys that nobody else needs, while no field is being written in.</summary>
    public virtual void Press(Key key) { }
}
