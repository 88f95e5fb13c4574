using System.Numerics;
using Engine;

/// <summary>
/// The figure of a hero or foe on a pier, with a mark on the floor below it. When it isn't needed it is only hidden, so
/// that nothing new is made during a song.
/// </summary>
sealed class SongBody
{
    const float FeetInCell = -0.32f;
    const int MarkOrder = 9000,
        FrontOrder = 10000;

    readonly SceneObject _object;
    readonly Figure _figure;
    readonly Sprite _mark;

    public SongBody(string name, SceneObject parent)
    {
        _object = new SceneObject(name, parent);
        _mark = new SceneObject("NextHitMark", _object) { LocalPosition = new(0, FeetInCell) }.Add(
            new Sprite { order = MarkOrder, lit = 0 }
        );
        _figure = new SceneObject("Sprite", _object).Add(new Figure { clip = "", speed = 0 });
    }

    public Vector2 Place
    {
        get => _object.LocalPosition;
        set => _object.LocalPosition = value;
    }

    /// <summary>Darkens or colours the whole figure, on top of its <see cref="Tint"/>.</summary>
    public Color Shade
    {
        set => _figure.dye = value;
    }
    public Color Tint
    {
        set => _figure.tint = value;
    }
    public Figure Figure => _figure;

    public void Appear(Picture? picture, bool isMirrored, Picture? mark)
    {
        _figure.picture = picture;
        _figure.mirror = isMirrored;
        _figure.centred = picture?.Figure is null;
        _figure.tint = Color.White;
        _figure.flash = 0;
        _figure.HeldPose = null;
        _mark.picture = mark;
        _object.LocalScale = Vector2.One;
        Shade = Color.White;
        Mark(default, 1);
        Rise(0, 0);
    }

    public void Vanish() => _figure.picture = _mark.picture = null;

    public void Pose(Clip? clip, float part) =>
        _figure.HeldPose = new FigurePose
        {
            Clip = clip,
            Time = clip is null ? 0 : part * clip.Length,
            Arrived = 1,
        };

    /// <summary>Lifts the body above its shadow, which stays on the floor.</summary>
    /// <param name="standing">
    /// How far the middle of the picture is above the feet: 0 for a figure, which is placed by its feet, and more for a
    /// plain picture.
    /// </param>
    public void Rise(float height, float standing)
    {
        _figure.lift = height;
        _figure.Object.LocalPosition = new(0, FeetInCell + height + standing);
    }

    public void Grow(float scale) => _object.LocalScale = new(scale);

    public void Mark(Color color, float scale)
    {
        _mark.tint = color;
        _mark.Object.LocalScale = new(scale);
    }

    /// <summary>Lets a body that stands lower cover those that stand higher.</summary>
    /// <param name="centre">Where the hero stands.</param>
    public void Sort(Vector2 centre) => _figure.order = FrontOrder - (int)MathF.Round((Place.Y - centre.Y) * 10);
}
