using Engine;

/// <summary>
/// The look of a skeleton, which needs two strikes: the first breaks its guard. Each list has three clips: for the
/// upper lane, for the lower one, and for those at the sides.
/// </summary>
public sealed class MoonCollectSkeletonVisual : IChecked
{
    const double LongestGuardSeconds = 0.22;

    public MoonCollectEnemyVisual? visual;
    public string[] move = [],
        brokenMove = [],
        guard = [];

    /// <summary>Heard when the first strike breaks its guard.</summary>
    public SoundClip? guardSound;

    /// <exception cref="InvalidOperationException">Something is missing.</exception>
    public void ValidateOrThrow()
    {
        if (visual is null || guardSound is null)
            throw new InvalidOperationException("달모으기 스켈레톤 연결 누락");
        visual.ValidateOrThrow();
        Sprite body = visual.prefab.Need<Sprite>();
        foreach (string[] clips in (ReadOnlySpan<string[]>)[move, brokenMove, guard])
            if (clips.Length != 3 || !Array.TrueForAll(clips, clip => MoonCollectEnemyVisual.HasClip(body, clip)))
                throw new InvalidOperationException("스켈레톤의 방향별 이동/방어 클립이 필요합니다.");
    }

    public void Check(ContentCheck check)
    {
        try
        {
            ValidateOrThrow();
        }
        catch (InvalidOperationException)
        {
            check.Mistake("A skeleton needs a whole look, the sound of its guard, and three clips in each list.");
        }
    }

    /// <summary>Poses the skeleton: hopping, or for a moment after the first strike behind its shield.</summary>
    /// <param name="guardAge">Seconds since the first strike; below 0 before it.</param>
    /// <param name="halfBeat">Seconds between the moments of the two strikes.</param>
    public void Sample(Figure body, MoonCollectDirection lane, float hopPhase, double guardAge, double halfBeat)
    {
        int way = lane switch
        {
            MoonCollectDirection.Up => 0,
            MoonCollectDirection.Down => 1,
            _ => 2,
        };
        double window = Math.Min(LongestGuardSeconds, halfBeat);
        bool isGuarding = guardAge >= 0 && guardAge < window;
        string name = (
            guardAge < 0 ? move
            : isGuarding ? guard
            : brokenMove
        )[way];
        if (body.picture?.Figure?.Build?.Clips.GetValueOrDefault(name) is not { } clip)
            return;
        float phase = Math.Clamp(isGuarding ? (float)(guardAge / window) : hopPhase, 0, 1);
        body.HeldPose = new FigurePose
        {
            Clip = clip,
            Time = phase * clip.Length,
            Arrived = 1,
        };
    }
}
