/*
 * Shows one note of a RhythmPlay as a sprite, or as two when it must be struck from opposite
 * sides. The constructor picks the look and builds the sprites; after that Show works out place,
 * tint and outline from the run and its time alone, so it can be called at any moment. IsOver
 * tells when the note is decided, and End removes the objects.
 */
using System.Numerics;
using Engine;

/// <summary>A foe of a song, or a heart, as it hops along its lane.</summary>
sealed class RhythmFoe
{
    static readonly Vector2 _feet = new(0, -0.32f);
    static readonly Color _guarded = new(0.6f, 0.9f, 1), _pair = new(0.9f, 0.75f, 1), _struck = new(1, 1, 1, 0.35f);

    readonly RhythmPlay _play;
    readonly int _note;
    readonly Sprite _body;
    /// <summary>
    /// Null unless the note is an opposite hit; its presence also decides who sets the tint in
    /// Place.
    /// </summary>
    readonly Sprite? _twin;

    public RhythmFoe(RhythmPlay play, MoonCollectSettings settings, int note, SceneObject lanes)
    {
        (_play, _note) = (play, note);
        MoonCollectRhythmRun run = play.Run;
        MoonCollectDirection lane = run.Chart.notes[note].direction;
        if (run.IsRecovery(note)) _body = new SceneObject("Heart", lanes).Add(new Sprite { picture = settings.heartFull, centred = true });
        else
        {
            _body = Make(LookOf(settings), lane, lanes);
            if (run.IsOppositeHit(note)) _twin = Make(LookOf(settings), MoonCollectEnemyVisual.Opposite(lane), lanes);
        }
        // Places the sprites at once, with no cue, so they do not wait at the origin for the first
        // step.
        Show(default);
    }

    public bool IsOver => _play.Run.States[_note] is MoonCollectNoteState.Hit or MoonCollectNoteState.Miss;

    /// <param name="next">Who should be struck next has a bright edge.</param>
    public void Show(in MoonCollectTimingCue next)
    {
        MoonCollectRhythmRun run = _play.Run;
        int cells = run.Chart.travelBeats;
        // Distance and height both come from this one evenly falling number, which keeps the hop
        // and the way forward together.
        float even = run.RemainingCells(_note, run.Chart.BeatAtTime(_play.Time));
        float left = MoonCollectGridHop.RemainingCells(even, cells, MoonCollectGridHop.GroundedFraction);
        float height = MoonCollectGridHop.Height(MoonCollectGridHop.JumpPhase(even, cells, MoonCollectGridHop.GroundedFraction));
        MoonCollectDirection lane = run.Chart.notes[_note].direction;
        Place(_body, lane, left, height, next);
        if (_twin is not null) Place(_twin, MoonCollectEnemyVisual.Opposite(lane), left, height, next);
        // Comes after Place. A guarded foe stays tinted until its guard is broken, then turns
        // white.
        if (run.IsDoubleHit(_note)) _body.tint = run.IsGuardBroken(_note) ? Color.White : _guarded;
    }

    public void End()
    {
        _body.Object.Destroy();
        _twin?.Object.Destroy();
    }

    public static Vector2 WayOf(MoonCollectDirection lane) => lane switch
    {
        MoonCollectDirection.Up => Vector2.UnitY,
        MoonCollectDirection.Right => Vector2.UnitX,
        MoonCollectDirection.Down => -Vector2.UnitY,
        _ => -Vector2.UnitX,
    };

    void Place(Sprite body, MoonCollectDirection lane, float cells, float height, in MoonCollectTimingCue next)
    {
        // The centre is where the cells run out: two cells to the Right is (2, 0), plus the height
        // of the hop, which points up in every lane.
        body.Object.LocalPosition = WayOf(lane) * cells + new Vector2(0, height) + (body is Figure ? _feet : default);
        // Lower on the screen means further in front: two cells Up gives 9980, two cells Down
        // 10020. The hop is left out, so jumping does not change the order.
        body.order = 10000 - (int)(WayOf(lane).Y * cells * 10);
        body.outlineWidth = next.visible && next.note == _note ? 6 : 0;
        body.outlineColor = next.perfect ? new(1, 0.82f, 0.18f) : new(0.24f, 0.88f, 1);
        // Each side of a pair is tinted for itself, so the struck one fades while the other stays.
        if (_twin is not null) body.tint = _play.Run.PairSideHit(_note, lane) ? _struck : _pair;
    }

    static Sprite Make(MoonCollectEnemyVisual look, MoonCollectDirection lane, SceneObject lanes) => new SceneObject("Foe", lanes)
        .Add(new Figure { picture = look.prefab!.Get<Sprite>()!.picture, clip = look.approach, mirror = MoonCollectEnemyVisual.Flip(lane) }); // Each look was checked.

    /// <summary>
    /// Needs _play and _note to be set. The first rule that fits wins: double hit with a skeleton
    /// look, opposite hit, fast approach. The first of the roster stands in for a look that is not
    /// found.
    /// </summary>
    MoonCollectEnemyVisual LookOf(MoonCollectSettings settings)
    {
        MoonCollectEnemyVisual[] roster = _play.Roster;
        MoonCollectNote note = _play.Run.Chart.notes[_note];
        if (_play.Run.IsDoubleHit(_note) && settings.skeleton?.visual is { } skeleton) return skeleton;
        if (note.oppositeHit) return Array.Find(roster, look => look.oppositeHit) ?? roster[0];
        if (note.fastApproach) return Array.Find(roster, look => look.fastApproachOnly) ?? roster[0];
        MoonCollectEnemyVisual plain = MoonCollectEnemyVisual.SelectForSpawn(roster, _note, _play.Run.SpawnTime(_note));
        // The choice may fall on a look kept for pairs or fast foes, which would mislead on a
        // plain note, so the first of the roster replaces it.
        return plain.oppositeHit || plain.fastApproachOnly ? roster[0] : plain;
    }
}
