/*
 * Each key plays one cover, place name, scene change or result through the
 * TransitionCanvasManager, which the private On looks up at the press, not when the key is bound.
 */
using Engine;

/// <summary>Tries the covers: a key for each kind, one for the next place's name and one for another scene.</summary>
public sealed class CoverGallery : Tryout
{
    /// <summary>
    /// Starts before the first, so that the first step leads to index 0.
    /// </summary>
    int _stage = -1;

    protected override void Created()
    {
        On("cover-scroll", Key.Z, covers => covers.TransitionOnly(null, 1, TransitionType.Scroll));
        On("cover-circle", Key.X, covers => covers.TransitionOnly(null, 1, TransitionType.Circle));
        On("cover-fade", Key.C, covers => covers.TransitionOnly(null, 1, TransitionType.Fade));
        On("cover-white", Key.V, covers => covers.TransitionOnly(null, 1, TransitionType.WhiteFade));
        // NextStage runs before the text is built, so the number is that of the new stage: 1 at
        // the first press.
        On("cover-place", Key.N, covers => covers.AnnounceStageLocation(NextStage(), $"{_stage + 1} / 30 F"));
        On("cover-scene", Key.M, covers => covers.TransitionToScene(TransitionType.Scroll, "places", 0.5f));
        On("cover-result", Key.B, covers =>
            covers.Results.Show(new RunResult(IsVictory: true, [new(ItemIDType.StarGem, 12)]))
        );
    }

    void On(string name, Key key, Action<TransitionCanvasManager> act)
    {
        On(name, key, () => act(TransitionCanvasManager.Instance));
    }

    StageType NextStage()
    {
        // Only stages from Prison on that have a name key can be announced. After the last, the
        // index wraps to 0.
        StageType[] stages =
        [
            .. Enum.GetValues<StageType>()
                .Where(stage => stage >= StageType.Prison && StageNames.Of(stage).Key is not null),
        ];
        _stage = (_stage + 1) % stages.Length;
        return stages[_stage];
    }
}
