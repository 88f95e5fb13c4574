using Engine;

/// <summary>How far a hero sees: blessings and curses each add their part.</summary>
public sealed class PlayerVisionModifiers : Component
{
    const float Least = 0.1f;

    readonly Dictionary<object, float> _modifiers = new(ReferenceEqualityComparer.Instance);
    float _baseSize;

    RoomLight Light => field ??= Object.NeedInChildren<RoomLight>();

    /// <summary>1 for the hero's usual sight, 2 for twice as far.</summary>
    public float Multiplier => Math.Max(Least, 1 + _modifiers.Values.Sum());

    public static PlayerVisionModifiers For(Player player) =>
        player.Object.Get<PlayerVisionModifiers>() ?? player.Object.Add(new PlayerVisionModifiers());

    /// <param name="fraction">
    /// 0.2 for a fifth more, -0.2 for a fifth less. In place of what the source had set before.
    /// </param>
    public void Set(object source, float fraction)
    {
        _modifiers[source] = fraction;
        Refresh();
    }

    public void Remove(object source)
    {
        if (_modifiers.Remove(source))
            Refresh();
    }

    protected override void Created()
    {
        Settle();
        _baseSize = Light.radius;
    }

    void Refresh()
    {
        Settle();
        Light.radius = _baseSize * Multiplier;
    }

    /// <summary>After the entrance of a boss the light still shrinks for a moment, while play goes on.</summary>
    void Settle() => Game.Tweens.Kill(Light, atEnd: true);
}
