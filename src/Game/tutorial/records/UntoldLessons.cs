using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Tells the server of finished lessons as soon as it can be reached, if need be after a restart of the game.
/// </summary>
public sealed class UntoldLessons(GameManager game)
{
    /// <summary>
    /// Keys of settings on this device: the names of these lessons, and the account that has had them.
    /// </summary>
    const string Untold = "tutorial_untold",
        Learner = "tutorial_untold_uid";
    const float ShortestWaitSeconds = 2,
        LongestWaitSeconds = 60;

    Routine? _telling;

    /// <summary>Empty if another account has had them.</summary>
    static string[] Names
    {
        get
        {
            KeyValueStore store = Game.Of<KeyValueStore>();
            (string learner, string uid) = (store.GetText(Learner), AuthRuntimeContext.Uid);
            return learner.Length > 0 && uid.Length > 0 && learner != uid
                ? []
                : store.GetText(Untold).Split(' ', StringSplitOptions.RemoveEmptyEntries);
        }
        set
        {
            KeyValueStore store = Game.Of<KeyValueStore>();
            store.SetText(Untold, string.Join(' ', value));
            store.SetText(Learner, AuthRuntimeContext.Uid);
            store.Flush();
        }
    }

    public void Tell(params TaughtLesson[] lessons)
    {
        // An empty list would replace what another account has still to tell.
        if (lessons.Length == 0)
            return;
        Names = [.. Names.Union(lessons.Select(static lesson => lesson.Name))];
        Resume();
    }

    /// <summary>Goes on with what the last game could not tell.</summary>
    public void Resume()
    {
        if (Names.Length > 0 && _telling is not { HasEnded: false })
            _telling = game.Run(Co_Tell());
    }

    static IEnumerator Co_Tell()
    {
        float wait = ShortestWaitSeconds;
        // A newer version may have left the name of a lesson that this one doesn't know.
        while (TaughtLesson.All.FirstOrDefault(static one => Names.Contains(one.Name)) is { } lesson)
        {
            // The player may have no account yet.
            while (!AuthManager.Instance.IsServerSessionReady)
                yield return Wait.RealSeconds(ShortestWaitSeconds);
            Task<TutorialSetDoneResponse> told = lesson.Tell(BackendClients.Save);
            yield return Wait.Ended(told);
            if (told is { IsCompletedSuccessfully: true, Result: { ok: true } answer })
            {
                Names = [.. Names.Except([lesson.Name])];
                if (lesson.CountsOnceTold)
                    LessonRecords.Note(lesson);
                lesson.OnceTold?.Invoke(answer);
                continue;
            }
            Log.Warning(
                $"[tutorial] the server hasn't heard of a lesson yet ({lesson.Name}): "
                    + $"{told.Exception?.GetBaseException().Message ?? "it refuses"}"
            );
            yield return Wait.RealSeconds(wait);
            wait = Math.Min(2 * wait, LongestWaitSeconds);
        }
    }
}
