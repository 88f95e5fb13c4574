using Engine;

/// <summary>
/// Runs one game in the window: events, steps, picture, until it is over. The thread must have entered the game.
/// </summary>
sealed class GameLoop(Window window, SpriteRenderer renderer, Game game, Input input)
{
    const int HiddenMilliseconds = 20,
        LongestHitchSeconds = 10;

    readonly SpriteList _sprites = new(),
        _lights = new();
    readonly Pacer _pacer = new();
    bool _isFirstPictureShown;

    /// <summary>Null while the game plays. Once it is completed, the loop ends.</summary>
    Task? _quitting;

    public Demo? Demo { get; init; }

    /// <summary>Null for a game that keeps to the window's time.</summary>
    public DemoPace? DemoPace { get; init; }

    /// <summary>
    /// Set for a demo that nobody watches: only the pictures that it saves are drawn, and its sound passes with the
    /// steps, without a device.
    /// </summary>
    public SoundMixer? QuickSound { get; init; }

    /// <summary>Called once, when the first picture of the game is on the screen.</summary>
    public Action? Begun { get; init; }

    public void Run()
    {
        var events = new WindowEvents(window, input, game.Application);
        game.StepBegins += BeginStep;
        TimeSpan seen = game.Clock.SinceStart;
        while (_quitting is not { IsCompleted: true })
        {
            // Also before a restart: the next game loads what this one still has to save.
            if (game.Application.RestartScene is not null || game.Application.IsLeft)
                _quitting ??= game.Application.Quit();
            Fit();
            events.Poll(renderer.Fit);
            TimeSpan before = seen;
            seen = game.Clock.SinceStart;
            // The machine has slept. It may ask for a password first, and the hero would fight on alone behind that.
            if ((seen - before).TotalSeconds > LongestHitchSeconds && Demo is null)
                game.Application.SetPaused(true);
            // A game that nobody sees takes no steps, unless it is closing and has work to end.
            if (game.Application.IsPaused && _quitting is null)
            {
                // After a sleep it may lie on another monitor, or have lain behind the question for the password.
                if (events.TakeExposure())
                {
                    Fit();
                    Draw();
                }
                Thread.Sleep(HiddenMilliseconds);
                game.Rest();
                continue;
            }
            double now = DemoPace?.Next(_isFirstPictureShown) ?? Window.Now;
            while (_pacer.Next(now))
                game.Step();
            if (QuickSound is not null && _isFirstPictureShown && Demo is { Shot: null })
                SkipPicture();
            else
                Draw();
        }
    }

    void Fit()
    {
        (int width, int height) = window.Size;
        renderer.Resize(width, height);
        (game.Screens.Window, game.Screens.SafeArea) = (renderer.Fit.Window, window.SafeArea(renderer.Fit));
    }

    /// <summary>Lets the demo press its keys before the step takes them.</summary>
    void BeginStep()
    {
        if (_quitting is null && Demo?.Step(_pacer.StepEnd) == false)
            _quitting = game.Application.Quit();
        QuickSound?.Step(_pacer.StepEnd - QuickSound.FilledSeconds);
        input.Begin(_pacer.StepEnd);
    }

    /// <summary>
    /// In place of <see cref="Draw"/>. The game is told of a picture all the same, since covers wait for one.
    /// </summary>
    void SkipPicture()
    {
        game.Screens.Layout();
        game.PictureShown();
        // No screen holds the loop back here, and the server needs the processor too.
        Thread.Sleep(1);
    }

    void Draw()
    {
        game.Screens.Layout();
        window.ShowsHand = game.Screens.HasButtonAt(input.MousePlace);
        _sprites.Clear();
        _lights.Clear();
        _sprites.Window = _lights.Window = renderer.Fit.Window;
        game.Drawing.Draw(_sprites, _lights, renderer.Fit);
        game.Screens.Draw(_sprites);
        renderer.Draw(_sprites, _lights, game.Drawing.Dark, game.Drawing.Beyond);
        if (Demo?.Shot is { } file)
            Save(Demo, file);
        window.Show(game.Application.PicturesPerSecond);
        game.PictureShown();
        if (!_isFirstPictureShown && game.Scenes.Active is not null)
        {
            _isFirstPictureShown = true;
            Begun?.Invoke();
        }
    }

    void Save(Demo demo, string file)
    {
        try
        {
            demo.ShotSaved(isEmpty: !renderer.Save(file));
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            throw demo.Mistake(problem.Message);
        }
    }
}
