/*
 * Shows one note from its appearance on a lane until it has faded. SongFoes takes a free object
 * and calls Appear or AppearAsHeart, and from then on Show draws each frame from the song's time
 * and beat. Until Resolve is called, Show places the note by the cells it still has to go;
 * afterwards it plays a short fade that ends in Vanish, which makes the object free again. The
 * field _resolvedAt decides between the two, and _otherLane decides whether the second body takes
 * part.
 */
using System.Numerics;
using Engine;

/// <summary>
/// What is seen of one note: a foe, a skeleton or a heart on its lane, or a pair that comes from both sides. When it is
/// gone, the same object serves for another note.
/// </summary>
sealed class SongFoe
{
    /// <summary>
    /// SongFoes also reads this: it counts a note as present until twice this time after its impact
    /// when it works out how many objects to make.
    /// </summary>
    public const float FadeSeconds = 0.16f;

    /// <summary>
    /// KnockedCells is multiplied by a direction of length 1, so it is a distance in the map's
    /// units, not a share of a lane's cell.
    /// </summary>
    const float HeartHeight = 0.5f,
        GuardFlashSeconds = 0.09f,
        KnockedCells = 0.6f,
        PipHeight = 1,
        PipAside = 0.12f;
    const int PipOrder = 10010,
        Pips = 2;

    /// <summary>
    /// This one goes into Shade, which Mark sets; the other colours go into Tint, which Move, Guard
    /// and Fade set.
    /// </summary>
    static readonly Color _waiting = new(0.84f, 0.84f, 0.96f),
        _struck = new(1, 0.9f, 0.45f),
        _healed = new(1, 0.55f, 0.75f),
        _guarding = new(0.6f, 0.9f, 1);
    static readonly Color _pair = new(0.9f, 0.75f, 1),
        _pairHit = new(1, 1, 1, 0.35f),
        _twin = new(0.7f, 0.6f, 1, 0.8f),
        _twinHit = new(0.7f, 0.6f, 1, 0.35f);

    readonly SongLanes _lanes;
    readonly SongBody _body;

    /// <summary>The second foe of a pair.</summary>
    readonly SongBody _other;
    readonly Sprite[] _pips = new Sprite[Pips];
    readonly Picture? _pip;
    MoonCollectRhythmRun _run = null!; // Set by Begin, before anything is shown.

    /// <summary>Only for a skeleton.</summary>
    MoonCollectSkeletonVisual? _skeleton;
    Clip? _approach,
        _death;
    MoonCollectDirection _lane;

    /// <summary>The lane of a pair's second foe; null for all others.</summary>
    MoonCollectDirection? _otherLane;

    /// <summary>When the foe was struck or has reached the hero. Null while it can be struck.</summary>
    double? _resolvedAt;

    public SongFoe(SongLanes lanes, SceneObject parent, Picture? pip)
    {
        _lanes = lanes;
        _pip = pip;
        _body = new("Foe", parent);
        _other = new("Wizard_OppositeIllusion", parent);
        for (int i = 0; i < Pips; i++)
            _pips[i] = new SceneObject("Skeleton_Hit_" + (i + 1), parent).Add(new Sprite { order = PipOrder, lit = 0 });
        // Starts the object as free, so that SongFoes can hand it out.
        Vanish();
    }

    /// <summary>The foe isn't seen, and can serve for the next note.</summary>
    public bool IsFree { get; private set; }
    /// <summary>
    /// Keeps its old value after Vanish, so check IsFree before trusting it, as SongFoes.Of does.
    /// </summary>
    public int Note { get; private set; }
    public bool IsHeart { get; private set; }
    public SongLook? Look { get; private set; }
    public Vector2 Place => _body.Place;
    public Vector2? OtherPlace => _otherLane is null ? null : _other.Place;

    public void Appear(MoonCollectRhythmRun run, int note, SongLook look, MoonCollectSettings settings)
    {
        // Has to come first: the flip and the search for a second lane below read the _lane that
        // it sets.
        Begin(run, note);
        Look = look;
        _skeleton = run.IsDoubleHit(note) ? settings.skeleton : null;
        // A pair needs a strike on each lane.
        _otherLane = run.StrikesOf(note)[^1].Lane is var last && last != _lane ? last : null;
        _approach = look.Approach;
        _death = look.Death;
        _body.Appear(look.Picture, MoonCollectEnemyVisual.Flip(_lane), settings.targetIcon);
        if (_otherLane is { } other)
            _other.Appear(look.Picture, MoonCollectEnemyVisual.Flip(other), settings.targetIcon);
    }

    public void AppearAsHeart(MoonCollectRhythmRun run, int note, MoonCollectSettings settings)
    {
        // The clips of an earlier foe may still be set here. That does no harm, since Put and Fade
        // don't pose a heart.
        Begin(run, note);
        IsHeart = true;
        _body.Appear(settings.recoveryItem?.itemIcon, false, settings.recoveryTargetIcon);
    }

    /// <summary>
    /// Leaves _resolvedAt as it is; Begin clears it for the next note.
    /// </summary>
    public void Vanish()
    {
        IsFree = true;
        Look = null;
        IsHeart = false;
        _otherLane = null;
        _skeleton = null;
        _body.Vanish();
        _other.Vanish();
        ShowPips(0);
    }

    /// <summary>The foe was struck or has reached the hero. From now on it only fades.</summary>
    public void Resolve(double time, bool hasReachedHero)
    {
        _resolvedAt = time;
        // Only a heart stays here: for a foe, Fade sets the place anew through KnockBack.
        if (hasReachedHero)
            _body.Place = _lanes.Centre;
        _body.Shade = _other.Shade = Color.White;
        _body.Mark(default, 1);
        _other.Mark(default, 1);
        ShowPips(0);
    }

    /// <summary>Draws a mark under the foe. The one to strike next is also brighter than the others.</summary>
    public void Mark(Color color, float scale, bool isNext)
    {
        // Otherwise the marks drawn each frame would undo the white shade and the cleared mark
        // that Resolve has set.
        if (_resolvedAt is not null)
            return;
        _body.Shade = _other.Shade = isNext ? Color.White : _waiting;
        _body.Mark(color, scale);
        _other.Mark(color, scale);
    }

    public void Show(double time, float beat)
    {
        if (_resolvedAt is { } resolved)
            Fade(time - resolved);
        else
            Move(time, beat);
    }

    void Begin(MoonCollectRhythmRun run, int note)
    {
        _run = run;
        IsFree = false;
        Note = note;
        _lane = run.Chart.notes[note].direction;
        _resolvedAt = null;
    }

    void Move(double time, float beat)
    {
        int cells = _run.Chart.travelBeats;
        // The even count falls with the beat; the hop turns it into steps, with a rest on the
        // ground in each cell.
        float even = _run.RemainingCells(Note, beat),
            left = MoonCollectGridHop.RemainingCells(even, cells, MoonCollectGridHop.GroundedFraction);
        float phase = MoonCollectGridHop.JumpPhase(even, cells, MoonCollectGridHop.GroundedFraction),
            height = left > 0 ? MoonCollectGridHop.Height(phase) : 0;
        Put(_body, _lane, left, phase, height);
        if (_skeleton is { } skeleton)
            Guard(skeleton, time, phase);
        if (_otherLane is not { } other)
            return;
        // Both foes of a pair share the same distance, phase and height, so they land together.
        Put(_other, other, left, phase, height);
        _body.Tint = _run.PairSideHit(Note, _lane) ? _pairHit : _pair;
        _other.Tint = _run.PairSideHit(Note, other) ? _twinHit : _twin;
    }

    void Put(SongBody body, MoonCollectDirection lane, float left, float phase, float height)
    {
        body.Place = _lanes.At(lane, left, _run.Chart.travelBeats);
        body.Rise(height, IsHeart ? HeartHeight : 0);
        if (!IsHeart)
            body.Pose(_approach, phase);
        body.Sort(_lanes.Centre);
    }

    void Guard(MoonCollectSkeletonVisual skeleton, double time, float phase)
    {
        bool isBroken = _run.IsGuardBroken(Note);
        // An age of -1 stands for an unbroken guard and lies outside the flash's range below.
        double age = isBroken ? time - _run.GuardInputTime(Note) : -1;
        skeleton.Sample(_body.Figure, _lane, phase, age, _run.HalfBeatSeconds(Note));
        _body.Tint = age is >= 0 and < GuardFlashSeconds ? _guarding : Color.White;
        // Runs after Put in the same frame, so the pips follow the body's new place.
        ShowPips(isBroken ? 1 : Pips);
    }

    void Fade(double seconds)
    {
        // With 0.04 seconds gone, part is 0.25 and alpha 0.75; from 0.16 seconds on, the object is
        // freed instead of drawn.
        float part = Math.Clamp((float)(seconds / FadeSeconds), 0, 1),
            alpha = 1 - part;
        if (part >= 1)
        {
            Vanish();
            return;
        }
        _body.Tint = (IsHeart ? _healed : _struck).WithAlpha(alpha);
        if (_otherLane is null)
            _body.Grow(1 + (float)seconds);
        if (IsHeart)
            return;
        _body.Pose(_death, part);
        KnockBack(_body, _lane, part);
        if (_otherLane is not { } other)
            return;
        _other.Pose(_death, part);
        _other.Tint = _twin.WithAlpha(alpha);
        KnockBack(_other, other, part);
    }

    /// <summary>
    /// Starts one cell from the centre, wherever the foe was struck, and moves outwards, fast at
    /// first: at part 0.5 it has covered 0.75 of the way, which is 0.45.
    /// </summary>
    void KnockBack(SongBody body, MoonCollectDirection lane, float part) =>
        body.Place =
            _lanes.At(lane, 1, _run.Chart.travelBeats)
            + _lanes.WayOf(lane) * KnockedCells * (1 - (1 - part) * (1 - part));

    void ShowPips(int count)
    {
        for (int i = 0; i < Pips; i++)
        {
            _pips[i].picture = i < count ? _pip : null;
            // Two pips stand at -0.12 and 0.12 beside the body's middle; a single one stands right
            // above it.
            _pips[i].Object.LocalPosition =
                _body.Place + new Vector2(count == 1 ? 0 : (i * 2 - 1) * PipAside, PipHeight);
        }
    }
}
