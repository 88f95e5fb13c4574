/*
 * Keeps the newest judgement and one sentence for the player, the sentence as a text key with its
 * values. The words are looked up only when Said is read. CallResult leaves the key null, so the
 * sentence is made from Call, while Say and CallGuarded store a key that stands until the next
 * sentence replaces it.
 */
using Engine;

/// <summary>Finds the words for what the player has just done or should do next.</summary>
sealed class SongSpeech(Texts texts)
{
    static readonly Color _missed = new(1, 0.4f, 0.35f),
        _recovered = new(0.55f, 1, 0.65f),
        _guarded = new(0.55f, 0.9f, 1);

    /// <summary>The last sentence. Without a key, it is made of the newest call.</summary>
    (string? Key, object?[] Values) _said = ("festival.say.keys", []);

    /// <summary>The judgement of the newest strike, which is shown in large letters.</summary>
    public SongCall Call { get; private set; }

    public string Said =>
        _said switch
        {
            (null, _) => $"{texts.Get(Call.Title)} · {texts.Get(Call.Detail)}",
            (var key, []) => texts.Get(key),
            var (key, values) => texts.Format(key, values),
        };

    public void Say(string key, params object?[] values) => _said = (key, values);

    public void EndCall() => Call = default;

    public void CallGuarded(MoonCollectRhythmRun run, int note)
    {
        Call = new(
            "festival.call.guarded",
            run.Chart.notes[note].followupBeat > 0 ? "festival.call.guarded.sound" : "festival.call.guarded.half",
            _guarded
        );
        // With a key of its own, this sentence outlasts EndCall, which clears only the large
        // letters.
        Say("festival.call.guarded");
    }

    public void CallResult(MoonCollectRhythmRun run, int note, MoonCollectJudgement judgement)
    {
        // The guarded Recover arm must stand before the plain one, or a healed half heart would
        // never be told. Praise of the note's kind goes before the timing hint. Without it, a Good
        // strike at 9.95 s for a target of 10 s reads as early, and an exact tie reads as late.
        Call = judgement switch
        {
            MoonCollectJudgement.Perfect => new(
                "festival.call.perfect",
                run.KindOf(note).Praise ?? "festival.call.perfect.about",
                MoonCollectSession.CuePerfect
            ),
            MoonCollectJudgement.Good => new(
                "festival.call.good",
                run.KindOf(note).Praise
                    ?? (
                        run.LastResolvedTime < run.LastResolvedTargetTime ? "festival.call.early" : "festival.call.late"
                    ),
                MoonCollectSession.CueReady
            ),
            MoonCollectJudgement.Recover when run.LastRecoveredHalfHearts > 0 => new(
                "festival.call.heart",
                "festival.call.heart.half",
                _recovered
            ),
            MoonCollectJudgement.Recover => new("festival.call.full", "festival.call.heart.none", _recovered),
            _ => new("festival.call.miss", "festival.call.miss.about", _missed),
        };
        _said = (null, []);
    }
}
