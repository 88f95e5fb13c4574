/*
 * Builds a sample room for one PlaceLook at a time. Created sorts the places by stage and shows
 * the first, and the arrow keys call Show with a neighbouring number. Show lays the floor in the
 * new look and replaces _room, under which Put hangs its copies, so destroying that one object
 * clears the whole page.
 */
using Engine;

/// <summary>
/// Shows one place after the other, with all that stands and lives there. The arrow keys turn the pages.
/// </summary>
public sealed class PlaceGallery : Tryout
{
    const int Columns = 7,
        Rows = 9;

    public required RoomLook look;
    public required Camera camera;
    public required Template thing,
        foe,
        hero;

    PlaceLook[] _places = [];
    int _shown;
    SceneObject? _room;

    protected override void Created()
    {
        camera.Object.LocalPosition = new((Columns - 1) / 2f, (Rows - 1) / 2f + 0.25f);
        _places = [.. Game.Of<Content>().All<PlaceLook>().OrderBy(place => place.stage)];
        On("next", Key.Right, () => Show(_shown + 1));
        // The length is added because % keeps the sign in C#: with 5 places, going left from 0
        // gives 4, not -1.
        On("previous", Key.Left, () => Show(_shown - 1 + _places.Length));
        Show(0);
    }

    void Show(int number)
    {
        _shown = number % _places.Length;
        PlaceLook place = look.place = _places[_shown];
        look.Lay(Columns, Rows);
        _room?.Destroy();
        _room = new SceneObject(place.Name, Object);
        // Index 0 and ^1 take the first and last picture, so a place needs at least one obstacle
        // and one decoration. With just one, both spots show the same.
        Put(thing, place.obstacles[0], 6, 8);
        Put(thing, place.obstacles[^1], 6, 7);
        Put(thing, place.obstacles[^1], 0, 3);
        Put(thing, place.obstacles[0], 4, 0);
        Put(thing, place.decorations[0], 4, 8);
        Put(thing, place.decorations[^1], 1, 6);
        Put(thing, place.decorations[0], 0, 1);
        Put(thing, place.decorations[^1], 6, 2);
        look.Welcome(Put(hero, null, 3, 2));
        // Two in each row, those of the next row between them.
        for (int i = 0; i < place.foes.Length; i++)
            Put(foe, place.foes[i], i / 2 % 2 == 0 ? 2 + i % 2 * 2 : 1 + i % 2 * 4, 6 - i / 2);
    }

    SceneObject Put(Template what, Picture? picture, int x, int y)
    {
        SceneObject put = what.Copy(_room, new(x, y));
        if (picture is null)
            return put;
        var sprite = put.NeedInChildren<Sprite>();
        sprite.picture = picture;
        (sprite as Figure)?.Play("idle");
        return put;
    }
}
