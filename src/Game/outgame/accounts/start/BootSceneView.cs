/*
 * Switches the boot scene between two pictures, the splash and the status panel; showing one hides
 * the other. ShowChecking brings up the splash and, the first time, starts an intro that fades the
 * logo in and then waits. CompleteSplashIntroAsync lets that intro fade out and returns when it
 * has ended. The screens for updates, maintenance and retries all end in Show, which stops a
 * running intro before the panel appears.
 */
using System.Collections;
using Engine;
using OutGame.Analytics;

namespace OutGame.Boot;

/// <summary>
/// What is seen before the game: the castle's eyes while it loads, and its guest book when nobody may come in.
/// </summary>
public sealed class BootSceneView : Component
{
    public required Box splashRoot;
    public required Group splashLogo;
    public float splashFadeInSeconds = 0.5f,
        splashHoldSeconds,
        splashFadeOutSeconds = 0.5f;

    /// <summary>Shows every reason that keeps the player out.</summary>
    public required BootStatusPanel retryPanel;

    /// <summary>
    /// A key's text comes first, and the text given by the caller is the fallback. ShowForceUpdate
    /// drops the button's key when there is no page, so that the button then reads
    /// AuthUiMessages.RetryName.
    /// </summary>
    public string forceUpdateTitleKey = "UI_RequireUpdate_Title",
        forceUpdateMessageKey = "UI_RequireUpdate_Description",
        forceUpdateButtonKey = "UI_Common_Update";
    public string retryTitleKey = "UI_Boot_Retry_Title",
        retryMessageKey = "UI_Boot_Retry_Description";

    Routine? _splashRoutine;
    /// <summary>
    /// Neither flag is set back here, so the intro runs once and a request to finish it stays in
    /// force.
    /// </summary>
    bool _hasPlayedSplashIntro,
        _shouldFinishSplashIntro;

    public bool IsSplashIntroPlaying => _splashRoutine is { HasEnded: false };

    /// <summary>
    /// Negative times count as 0. With the values set here it is 0.5 + 0 + 0.5 = 1 second.
    /// </summary>
    public float GetMinimumSplashDuration() =>
        Math.Max(0, splashFadeInSeconds) + Math.Max(0, splashHoldSeconds) + GetSplashFadeOutDuration();

    public float GetSplashFadeOutDuration() => Math.Max(0, splashFadeOutSeconds);

    /// <summary>The logo fades in only the first time.</summary>
    public void ShowChecking(string message)
    {
        Log.Info($"[BootSceneView] {message}");
        retryPanel.Hide();
        splashRoot.Object.IsOn = true;
        // An intro that has faded out or was stopped leaves the logo dim, so a later check sets it
        // to full at once.
        if (_hasPlayedSplashIntro)
            splashLogo.alpha = 1;
        else
            _splashRoutine = Run(Co_PlaySplashIntro());
    }

    /// <summary>
    /// May be called before the intro has faded in: the flag is kept until the intro looks at it.
    /// Without a running intro it ends at once.
    /// </summary>
    public IEnumerator CompleteSplashIntroAsync()
    {
        _shouldFinishSplashIntro = true;
        while (IsSplashIntroPlaying)
            yield return null;
    }

    /// <param name="isThere">False when no page has the new version, and the player can only ask again.</param>
    public void ShowForceUpdate(string title, string message, Action onUpdate, bool isThere = true) =>
        Show(
            new(title, forceUpdateTitleKey),
            new(message, forceUpdateMessageKey),
            new(AuthUiMessages.RetryName, isThere ? forceUpdateButtonKey : null),
            onUpdate
        );

    /// <summary>
    /// The title has no key and is shown as given. Without canRetry the action is null, which hides
    /// the button.
    /// </summary>
    public void ShowMaintenance(
        string title,
        string message,
        bool canRetry,
        Action onRetry,
        string? messageKeyOverride
    ) => ShowRetryScreen(new(title), new(message, messageKeyOverride), canRetry ? onRetry : null);

    public void ShowRetry(string title, string message, Action onRetry, string? messageKeyOverride = null) =>
        ShowRetryScreen(new(title, retryTitleKey), new(message, messageKeyOverride ?? retryMessageKey), onRetry);

    /// <summary>There is no page for this yet, so the player goes on with the version that he has.</summary>
    public Task<bool> ShowRecommendedUpdateAsync(string title, string message, string updateLabel, string laterLabel)
    {
        Log.Warning($"[M8/recommended-update] there is no page for it yet. title={title} message={message}");
        // The task is already finished, so a caller that awaits it goes straight on.
        return Task.FromResult(false);
    }

    /// <summary>
    /// Shared by maintenance and retry, and reports both to telemetry. A forced update calls Show
    /// directly and isn't reported here.
    /// </summary>
    void ShowRetryScreen(BootText title, BootText message, Action? onRetry)
    {
        Show(title, message, new(AuthUiMessages.RetryName), onRetry);
        StartupRetryTelemetry.RetryUiShown(
            StartupRetryTelemetry.SurfaceBoot,
            onRetry is null ? StartupRetryTelemetry.ModeNone : StartupRetryTelemetry.ModeBootRefetch,
            "BootSceneView.ShowRetry",
            buttonBound: true,
            groupBound: true,
            buttonVisible: true,
            buttonInteractable: onRetry is not null,
            reason: null,
            messageKey: null
        );
    }

    void Show(BootText title, BootText message, BootText button, Action? onPrimary)
    {
        _splashRoutine?.Stop();
        splashRoot.Object.IsOn = false;
        retryPanel.Show(title, message, button, onPrimary);
    }

    IEnumerator Co_PlaySplashIntro()
    {
        // Set at the start, so that an intro cut off by Show isn't played again.
        _hasPlayedSplashIntro = true;
        yield return splashLogo.Co_Fade(0, 1, splashFadeInSeconds);
        if (splashHoldSeconds > 0)
            yield return Wait.RealSeconds(splashHoldSeconds);
        // The logo stays lit until CompleteSplashIntroAsync is called, however long the loading
        // takes.
        while (!_shouldFinishSplashIntro)
            yield return null;
        yield return splashLogo.Co_Fade(1, 0, splashFadeOutSeconds);
    }
}
