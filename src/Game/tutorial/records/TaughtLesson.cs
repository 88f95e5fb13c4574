using System.Reflection;
using OutGame.Backend;

/// <summary>A lesson that is stored as taught, in the save and on the server.</summary>
/// <param name="Name">Its name in the list of those that the server hasn't heard of.</param>
/// <param name="Flag">Where the save keeps that it was taught.</param>
/// <param name="IsKnown">Whether the server's answer counts it as taught.</param>
/// <param name="Tell">Tells the server that it was taught.</param>
public sealed record TaughtLesson(
    string Name,
    TaughtLesson.SavedFlag Flag,
    Func<SaveSnapshotTutorialFlags, bool> IsKnown,
    Func<ISaveBackendClient, Task<TutorialSetDoneResponse>> Tell
)
{
    /// <summary>The lessons on the first floors.</summary>
    public static readonly TaughtLesson First = new(
        "first",
        static known => ref known.tutorialDone,
        static told => told.dungeonTutorialDone,
        static server => server.SetTutorialDoneAsync(CancellationToken.None)
    )
    {
        OnceTold = FirstLessons.Report,
    };

    /// <summary>How to leave the camp. Until it counts, each time the hero leaves the camp is like the first.</summary>
    public static readonly TaughtLesson Camp = new(
        "camp",
        static known => ref known.campTutorialDone,
        static told => told.campTutorialDone,
        static server => server.SetCampTutorialDoneAsync(CancellationToken.None)
    )
    {
        CountsOnceTold = true,
        OnceTold = static _ => TutorialManager.Instance.RefreshTutorialSteps(),
    };

    /// <summary>
    /// Only notes that the hero has fallen for the first time. <see cref="Fallen"/> is the lesson that follows.
    /// </summary>
    public static readonly TaughtLesson Defeat = new(
        "defeat",
        static known => ref known.deathTutorialStarted,
        static told => told.deathTutorialStarted,
        static server => server.SetDeathTutorialStartedAsync(CancellationToken.None)
    );

    /// <summary>How to go on after a defeat.</summary>
    public static readonly TaughtLesson Fallen = new(
        "fallen",
        static known => ref known.deathTutorialDone,
        static told => told.deathTutorialDone,
        static server => server.SetDeathTutorialDoneAsync(CancellationToken.None)
    );

    /// <summary>Shop, equipment and tasks.</summary>
    public static readonly TaughtLesson Waking = new(
        "waking",
        static known => ref known.campWakeUpTutorialDone,
        static told => told.campWakeUpTutorialDone,
        static server => server.SetCampWakeUpTutorialDoneAsync(CancellationToken.None)
    )
    {
        OnceTold = static _ => LessonLetter.Expect(),
    };

    /// <summary>How to summon heroes.</summary>
    public static readonly TaughtLesson Heroes = new(
        "heroes",
        static known => ref known.heroPickUpTutorialDone,
        static told => told.heroPickUpTutorialDone,
        static server => server.SetHeroPickUpTutorialDoneAsync(CancellationToken.None)
    );

    /// <summary>What star seeds are for.</summary>
    public static readonly TaughtLesson Astra = new(
        "astra",
        static known => ref known.astraContentUnlockTutorialDone,
        static told => told.astraContentUnlockTutorialDone,
        static server => server.SetAstraContentUnlockTutorialDoneAsync(CancellationToken.None)
    );

    /// <summary>The cards that karma offers, and what they cost.</summary>
    public static readonly TaughtLesson Karma = new(
        "karma",
        static known => ref known.karmaTutorialDone,
        static told => told.karmaTutorialDone,
        static server => server.SetKarmaTutorialDoneAsync(CancellationToken.None)
    );

    /// <summary>Found by itself, since whatever is missing here is never merged with what other devices know.</summary>
    public static IReadOnlyList<TaughtLesson> All { get; } =
    [
        .. typeof(TaughtLesson)
            .GetFields(BindingFlags.Public | BindingFlags.Static)
            .Select(static field => field.GetValue(null))
            .OfType<TaughtLesson>(),
    ];

    /// <summary>Whether it only counts as taught once the server knows of it.</summary>
    public bool CountsOnceTold { get; init; }

    /// <summary>What has to wait until the server knows of it.</summary>
    public Action<TutorialSetDoneResponse>? OnceTold { get; init; }

    public delegate ref bool SavedFlag(ServerAuthorityData known);
}
