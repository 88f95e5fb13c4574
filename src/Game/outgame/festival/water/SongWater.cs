using Engine;

/// <summary>
/// Dark water with four piers, on which foes come to the hero in the middle. The piers have the floor of the song's
/// place. Every second cell shines on one beat, and the cells between them on the next.
/// </summary>
public sealed class SongWater : OnBeat
{
    public required Picture[] water;
    public required Picture side,
        rim,
        rimFar,
        beatFloor;

    /// <summary>How many cells long each pier is. The upper one ends at the shore.</summary>
    public int up = 5,
        right = 8,
        down = 8,
        left = 8;

    /// <summary>How far the water reaches from the middle.</summary>
    public int columns = 25,
        rows = 10;

    /// <summary>The colour of the air, and what lies beyond the edge of the world.</summary>
    public required Color dark,
        beyond;

    /// <summary>The shine of the cells whose coordinates have an even sum, and of those with an odd one.</summary>
    readonly TileLayer[] _beats = new TileLayer[2];
    Color _shine;

    /// <summary>How many cells of water and pier there are.</summary>
    public int TileCount { get; private set; }

    /// <summary>Builds water and piers.</summary>
    /// <param name="place">Whose floor the piers get.</param>
    /// <param name="shine">The colour in which cells shine on the beat.</param>
    public void Lay(PlaceLook place, Color shine)
    {
        _shine = shine;
        TileLayer sea = Layer("Water", -60),
            sides = Layer("Sides", -40),
            floors = Layer("Floors", -38),
            rims = Layer("Rims", -36),
            farRims = Layer("FarRims", -35),
            rightRims = Layer("RightRims", -35);
        for (int i = 0; i < _beats.Length; i++)
        {
            _beats[i] = Layer("Beat" + i, -34);
            _beats[i].lit = 0;
        }
        Show(null, 1);
        for (int x = -columns; x <= columns; x++)
        for (int y = -rows; y <= up; y++)
        {
            TileCount++;
            if (IsPier(x, y))
                LayPier(x, y);
            else
                LayWater(x, y);
        }

        void LayWater(int x, int y)
        {
            sea.Set(x, y, PlaceLook.Pick(water, x, y));
            if (IsPier(x, y + 1))
                sides.Set(x, y, side);
        }

        void LayPier(int x, int y)
        {
            floors.Set(x, y, PlaceLook.Pick(place.floors, x, y));
            if (!IsPier(x - 1, y))
                rims.Set(x, y, rim);
            if (!IsPier(x + 1, y))
                rightRims.Set(x, y, rim, mirror: true);
            if (!IsPier(x, y + 1))
                farRims.Set(x, y, rimFar);
            bool isHero = x == 0 && y == 0;
            if (!isHero)
                _beats[x + y & 1].Set(x, y, beatFloor);
        }
    }

    public override void Show(double? beat, double beatSeconds)
    {
        for (int parity = 0; parity < _beats.Length; parity++)
            _beats[parity].tint =
                beat is >= 0 and { } now && ((long)Math.Floor(now) & 1) == parity
                    ? Faded(_shine, Fading(now))
                    : default;
    }

    static Color Faded(Color shine, float part) => shine.WithAlpha(shine.A * part);

    bool IsPier(int x, int y)
    {
        bool isUpright = x == 0 && y >= -down && y <= up,
            isLevel = y == 0 && x >= -left && x <= right;
        return isUpright || isLevel;
    }

    TileLayer Layer(string name, int order) => new SceneObject(name, Object).Add(new TileLayer { order = order });
}
