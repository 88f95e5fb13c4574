using System.Numerics;

/// <summary>The flight of an item to the one who pulls it: slow at first, and faster the closer it gets.</summary>
/// <param name="distance">How far the item has to fly in all.</param>
struct MagnetPull(float distance, float factor)
{
    const float StartSpeed = 2.2f,
        MaxSpeed = 16,
        Acceleration = 30,
        PocketHeight = 0.3f,
        PocketSize = 0.15f;

    float _speed = StartSpeed * factor;

    public static Vector2 PocketOf(Character character) => character.Object.Position + new Vector2(0, PocketHeight);

    public static bool HasReached(Vector2 place, Vector2 pocket) => Vector2.Distance(place, pocket) <= PocketSize;

    public Vector2 Next(Vector2 place, Vector2 pocket, float seconds)
    {
        float left = Vector2.Distance(place, pocket),
            covered = 1 - Math.Min(left / distance, 1);
        float wanted = (StartSpeed + (MaxSpeed - StartSpeed) * covered * covered) * factor,
            change = Acceleration * factor * seconds;
        _speed += Math.Clamp(wanted - _speed, -change, change);
        return left <= _speed * seconds ? pocket : place + (pocket - place) * (_speed * seconds / left);
    }
}
