namespace Engine;

/// <summary>
/// Something a player does, whatever key or finger does it. Its answers stay the same for a whole step.
/// </summary>
public sealed class InputAction(Component? owner, string name, params Key[] keys)
{
    readonly HashSet<Key> _held = [];
    bool _isNew;

    public event Action? Pressed,
        Released;

    /// <summary>
    /// Told in place of <see cref="Released"/> when it was not the player who let go: another window has come to the
    /// front, or a field or a screen gets all keys now.
    /// </summary>
    public event Action? Lost;

    /// <summary>May be replaced at any time by what the player prefers.</summary>
    public Key[] Keys { get; set; } = keys;

    /// <summary>True for at least one step, or code that asks once a step would miss a quick press.</summary>
    public bool IsHeld => _held.Count > 0 || _isNew;
    public bool WasPressed { get; private set; }

    /// <summary>The action's component has gone, and nobody asks for the action any more.</summary>
    internal bool IsOver => owner is { IsAlive: false };

    bool IsHeard => owner is null or { IsActive: true };

    internal void Begin()
    {
        WasPressed = _isNew = false;
        // Once it is switched on again, its component hears new presses and not the end of an old one.
        if (!IsHeard)
            _held.Clear();
    }

    internal void Press(Key key)
    {
        if (!IsHeard || Array.IndexOf(Keys, key) < 0 || !_held.Add(key) || _held.Count > 1)
            return;
        WasPressed = true;
        _isNew = true;
        Pressed.Tell("input", name);
    }

    internal void Release(Key key)
    {
        if (_held.Remove(key) && _held.Count == 0 && IsHeard)
            Released.Tell("input", name);
    }

    internal void Lose()
    {
        _isNew = false;
        if (_held.Count == 0)
            return;
        _held.Clear();
        if (IsHeard)
            Lost.Tell("input", name);
    }
}
