using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Lets scenery that can't be broken answer blows and clicks: it rocks, and sounds like what it is made of.
/// </summary>
public sealed class Sturdy : Component
{
    /// <summary>
    /// How far a thing of one cell rocks. A larger one turns less, or its ends would leave the ground.
    /// </summary>
    const float Degrees = 7;

    const float Seconds = 0.4f,
        AtOnceSeconds = 0.05f,
        Swings = 2,
        SpatialBlend = 0.7f;

    const string Words = "UI_Scenery";
    const int TimesTold = 5;

    public required Material material;

    /// <summary>Heard in place of what the material sounds like, as from a gong.</summary>
    public SoundClip? ring;

    /// <summary>A person, an animal or another being. It isn't told to be scenery.</summary>
    public bool isSomebody;

    Routine? _rocking;
    bool _isTold;

    Sprite Look => field ??= Object.NeedInChildren<Sprite>();

    /// <summary>
    /// What answers a blow at that thing: itself, or the large piece that fills its cell. Null if nothing does.
    /// </summary>
    public static Sturdy? Of(GridEntity? struck) =>
        struck?.Object.Get<Sturdy>()
        ?? (
            struck is GridFeature { ThisGrid: { GridTile: not null } cell } && IsUnseen(struck)
                ? SeenThings.SceneryOver(cell)
                : null
        );

    /// <summary>
    /// The player has pressed at it. Whoever only strikes it beside a foe, or through him, wants no answer in words.
    /// </summary>
    public void Try(Vector2 at)
    {
        Knock(at);
        Tell();
    }

    /// <param name="at">Where it was struck.</param>
    public void Knock(Vector2 at)
    {
        if (_rocking is { HasEnded: false })
            return;
        // A wide blow may meet a whole bed of flowers.
        SoundManager.Instance.PlaySFXDebounced(
            ring ?? material.sound,
            at,
            cooldownSeconds: AtOnceSeconds,
            spatialBlend: SpatialBlend
        );
        Pool.Get(material.answer, at);
        _rocking = Run(Co_Rock(Look.Object));
    }

    protected override void Disabled() => _isTold = false;

    /// <summary>
    /// What only fills a cell of a large piece has no picture of its own. Nor have the walls of the room, but those
    /// have no ground below them.
    /// </summary>
    static bool IsUnseen(GridEntity thing) => thing.Object.GetInChildren<Sprite>() is null;

    /// <summary>
    /// Whoever tries what a thing is for may take a mere knock for no answer, and look for a key. So the first few
    /// times he also reads that he has missed nothing, but only once about each thing, and never in a fight.
    /// </summary>
    void Tell()
    {
        InGameMessageManager messages = InGameMessageManager.Instance;
        if (
            isSomebody
            || _isTold
            || PlayerController.MayFight
            || TutorialManager.IsTutorialStage
            || messages.IsWarning
            || ToldBefore.Times(Words) >= TimesTold
        )
            return;
        _isTold = true;
        ToldBefore.Keep(Words);
        messages.ShowLocalizedMessage(Words, Object, InGameMessageManager.Warning);
    }

    IEnumerator Co_Rock(SceneObject picture)
    {
        Vector2 size = Look.Bounds.Size;
        float degrees = Degrees / MathF.Sqrt(Math.Max(1, Math.Max(size.X, size.Y)));
        try
        {
            for (double start = Clock.Time; !Clock.IsOver(start + Seconds); )
            {
                float part = (float)(Clock.Time - start) / Seconds;
                picture.LocalAngle = degrees * (1 - part) * MathF.Sin(part * Swings * MathF.Tau);
                yield return null;
            }
        }
        finally
        {
            picture.LocalAngle = 0;
        }
    }
}
