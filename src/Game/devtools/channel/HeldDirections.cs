/*
 * Turns the held directions into one token for a gesture. Set and Clear keep only what the pad
 * reports, while Read adds the keys that are down at that moment, so Clear doesn't make a held key
 * disappear.
 */
using Engine;

/// <summary>What the directions that are held together mean in a gesture.</summary>
public enum DirectionToken
{
    None = 0,

    /// <summary>Left and right at once.</summary>
    LeftRight = 1,
    Up = 2,
    Down = 3,
    Left = 4,
    Right = 5,
}

/// <summary>The directions held on the keyboard and on the pad.</summary>
sealed class HeldDirections
{
    [Flags]
    enum Way
    {
        None = 0,
        Left = 1,
        Right = 2,
        Up = 4,
        Down = 8,
    }

    Way _onPad;

    public void Clear() => _onPad = Way.None;

    public void Set(Direction direction, bool isHeld)
    {
        Way way = direction switch
        {
            Direction.Left => Way.Left,
            Direction.Right => Way.Right,
            Direction.Up => Way.Up,
            Direction.Down => Way.Down,
            _ => Way.None,
        };
        // An unknown direction gives None, which changes no bit either way.
        _onPad = isHeld ? _onPad | way : _onPad & ~way;
    }

    public DirectionToken Read(Input input)
    {
        Way held =
            _onPad
            | On(Way.Left, Key.A, Key.Left)
            | On(Way.Right, Key.D, Key.Right)
            | On(Way.Up, Key.W, Key.Up)
            | On(Way.Down, Key.S, Key.Down);
        // Left and right together win whatever else is held: with up they make 7, still LeftRight.
        // Other mixtures match no single way, so left and up, which make 5, give None, just as if
        // nothing were held.
        return held switch
        {
            _ when held.HasFlag(Way.Left | Way.Right) => DirectionToken.LeftRight,
            Way.Left => DirectionToken.Left,
            Way.Right => DirectionToken.Right,
            Way.Up => DirectionToken.Up,
            Way.Down => DirectionToken.Down,
            _ => DirectionToken.None,
        };

        Way On(Way way, Key key, Key other) => input.IsDown(key) || input.IsDown(other) ? way : Way.None;
    }
}
