using System.Numerics;

namespace Engine;

/// <summary>Gives its box another place and size as long as the window leaves room beside the canvas.</summary>
public sealed class WhenWide : Component, IEnlarges
{
    /// <summary>
    /// On each side, in units of the canvas. Every window from 5 : 4 on has more than that. In a nearly square one,
    /// what lies beside the canvas would reach over it.
    /// </summary>
    const float LeastRoom = 960;

    /// <summary>For a box that needs more or less than that.</summary>
    public float leastRoom = LeastRoom;

    /// <summary>The place in a wide window. Without one, size and scale stay the usual ones as well.</summary>
    public Spot? at;
    public Vector2? size;

    /// <summary>1 leaves it as it is, also while somebody else scales it.</summary>
    public float scale = 1;

    /// <summary>How many times further a clip moves the box in a wide window.</summary>
    public Vector2 way = Vector2.One;

    /// <summary>Boxes that are shown only in a wide window, or only in a narrow one.</summary>
    public Box? wide,
        narrow;

    /// <summary>
    /// In a wide window the layout of the parent leaves the box alone, or it would give it another place.
    /// </summary>
    public bool isApart;

    /// <summary>The picture that its image shows in a wide window.</summary>
    public Picture? wideImage;

    bool _showsWideImage;
    Picture? _usualPicture;
    UsualPlace? _usual;

    /// <summary>The scale in the window as it is now.</summary>
    public float Scale => at is not null && IsWideNow ? scale : 1;

    public Vector2 Way => IsWideNow ? way : Vector2.One;

    public bool IsWideNow => IsWide(Game.Screens, leastRoom);

    public static bool IsWide(Screens screens, float leastRoom = LeastRoom) => -screens.Window.Least.X >= leastRoom;

    protected override void Enabled() => Follow();

    protected override void LateUpdate() => Follow();

    /// <summary>
    /// Adapts to the window at once, for code that needs the place before the object was ever active.
    /// </summary>
    public void Follow()
    {
        bool isWide = IsWideNow;
        wide?.Object.IsOn = isWide;
        narrow?.Object.IsOn = !isWide;
        if (wideImage is not null && isWide != _showsWideImage)
        {
            _showsWideImage = isWide;
            var image = Object.Need<Image>();
            (image.picture, _usualPicture) = isWide ? (wideImage, image.picture) : (_usualPicture, null);
        }
        bool isInWidePlace = _usual is not null;
        if (at is { } place && isWide != isInWidePlace)
            Move(Object.Need<Box>(), place);
    }

    /// <summary>Moves the box from its usual place to the one in a wide window, or back.</summary>
    void Move(Box box, Spot place)
    {
        if (_usual is { } usual)
        {
            box.at = usual.At;
            box.fill = usual.Fill;
            box.pivot = usual.Pivot;
            box.size = usual.Size;
            if (scale != 1)
                Object.LocalScale = usual.Scale;
            _usual = null;
        }
        else
        {
            _usual = new(box.at, box.fill, box.pivot, box.size, Object.LocalScale);
            box.at = place;
            box.fill = Edges.Free;
            box.pivot = place.Anchor;
            box.size = size ?? box.size;
            if (scale != 1)
                Object.LocalScale = new(scale);
        }
        if (isApart)
            box.ignoresLayout = _usual is not null;
    }

    sealed record UsualPlace(Spot At, Edges Fill, Vector2? Pivot, Vector2 Size, Vector2 Scale);
}
