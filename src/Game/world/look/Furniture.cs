/*
 * Turns the rows of letters of each neighbouring room into sprites below one shared object. Put
 * looks up the picture for a letter, and Wake hands the creatures among the floor pieces to a
 * single Dwellers, which moves them from then on. Nothing is removed here, so a second call would
 * add everything again.
 */
using Engine;

/// <summary>
/// Furnishes the rooms around the played one, with the creatures that live there and the moonlight that falls in.
/// </summary>
sealed class Furniture(SceneObject below, PlaceLook place)
{
    const float Lit = 0.85f,
        FootInCell = -0.32f,
        WallInCell = 0.55f,
        MoonRadius = 5.5f,
        MoonStrength = 0.6f;

    readonly Dwellers _dwellers = below.Add(new Dwellers());

    /// <summary>Upper rows first, so that lower ones cover them.</summary>
    public void FillNeighbours(RoomSurroundings around)
    {
        for (int i = 0; i < around.Neighbours.Count; i++)
        {
            (Neighbour kind, int x, int top, int columns) = around.Neighbours[i];
            for (int column = 0; column < columns; column++)
                Put(kind.wall, column, x, top + WallInCell);
            for (int row = 0; row < kind.floor.Length; row++)
            for (int column = 0; column < columns; column++)
                if (Put(kind.floor[row], column, x, top - row + FootInCell) is { } piece)
                    Wake(piece, kind.floor[row], column, columns);
            new SceneObject("Moonlight", below)
            {
                // The middle of the room: four columns from x = 10 have their centres at 10 to 13,
                // so the light hangs at 11.5.
                LocalPosition = new(x + (columns - 1) / 2f, top - kind.floor.Length / 2f),
            }.Add(
                new RoomLight
                {
                    color = place.moonlight[i % place.moonlight.Length],
                    radius = MoonRadius,
                    strength = MoonStrength,
                }
            );
        }
    }

    /// <summary>
    /// A short row repeats: "ab." over five columns gives a, b, a gap, a, b. A letter without a
    /// picture leaves its place empty. The row itself must not be empty, since its length divides.
    /// </summary>
    Sprite? Put(string letters, int column, int x, float y) =>
        place.furniture.TryGetValue(letters[column % letters.Length].ToString(), out Picture? picture)
            ? new SceneObject(picture.Name, below) { LocalPosition = new(x + column, y) }.Add(
                new Sprite
                {
                    picture = picture,
                    tint = place.dim,
                    lit = Lit,
                    order = RoomLayers.Neighbours,
                }
            )
            : null;

    void Wake(Sprite piece, string letters, int column, int columns)
    {
        char letter = At(column);
        if (place.sitting.Contains(letter))
            _dwellers.Sit(piece);
        if (!place.scurrying.Contains(letter))
            return;
        // Widens the way over dots only, up to the ends of the row. In "..m.k" the m at column 2
        // gets columns 0 to 3.
        int least = column,
            most = column;
        while (least > 0 && At(least - 1) == '.')
            least--;
        while (most < columns - 1 && At(most + 1) == '.')
            most++;
        float x = piece.Object.LocalPosition.X;
        // Turns columns into local positions: if that m stands at x = 12, it runs from 10 to 13.
        _dwellers.Scurry(piece, x + least - column, x + most - column);

        char At(int at) => letters[at % letters.Length];
    }
}
