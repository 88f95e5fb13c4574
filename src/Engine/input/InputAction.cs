namespace Engine;

/// <summary>Something a player does, whatever key or finger does it. What it answers stays the same for a whole step.</summary>
public sealed class InputAction(string name, params Key[] keys)
{
    readonly HashSet<Key> _held = [];

    public event Action? Pressed, Released;

    public string Name => name;

    /// <summary>May be replaced at any time by what the player prefers.</summary>
    public Key[] Keys { get; set; } = keys;

    public bool IsHeld => _held.Count > 0;
    public bool WasPressed { get; private set; }
    public bool WasReleased { get; private set; }

    /// <summary>Wall-clock seconds of the newest press.</summary>
    public double PressedTime { get; private set; }

    internal void Begin() => WasPressed = WasReleased = false;

    internal void Press(Key key, double time)
    {
        if (Array.IndexOf(Keys, key) < 0 || !_held.Add(key) || _held.Count > 1) return;
        (WasPressed, PressedTime) = (true, time);
        Pressed?.Invoke();
    }

    internal void Release(Key key)
    {
        if (!_held.Remove(key) || IsHeld) return;
        WasReleased = true;
        Released?.Invoke();
    }
}
