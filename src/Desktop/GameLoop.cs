using Engine;

/// <summary>Runs one game in the window: events, steps, picture, until it is over.</summary>
sealed class GameLoop(Window window, SpriteRenderer renderer, Game game, Input input)
{
    const int HiddenMilliseconds = 20;

    readonly SpriteList _sprites = new(),
        _lights = new();
    readonly Pacer _pacer = new();
    double _lastPicture = Window.Now,
        _played = Window.Now;

    public Demo? Demo { get; init; }
    public DemoLine? DemoLine { get; init; }

    /// <summary>
    /// Nobody watches the demo: only what it saves is drawn. Its sound has no device and passes with the steps.
    /// </summary>
    public SoundMixer? QuickSound { get; init; }

    /// <summary>Called once, when the first picture of the game is on the screen.</summary>
    public Action? Begun { get; set; }

    public void Run()
    {
        var events = new WindowEvents(window, input, game.Application);
        Task? quitting = null;
        events.Closing += () => quitting ??= Quit();
        game.StepBegins += () =>
        {
            if (quitting is null && Demo?.Step(_pacer.StepEnd) == false)
                quitting = game.Application.Quit();
            QuickSound?.Step(_pacer.StepEnd - QuickSound.FilledSeconds);
            input.Begin(_pacer.StepEnd);
        };
        while (quitting is not { IsCompleted: true })
        {
            // The next game loads what this one still has to save.
            if (game.Application.RestartScene is not null || game.Application.IsLeft)
                quitting ??= Quit();
            (int width, int height) = window.Size;
            renderer.Resize(width, height);
            (game.Screens.Window, game.Screens.SafeArea) = (renderer.Fit.Window, window.SafeArea(renderer.Fit));
            events.Poll(renderer.Fit);
            // Nobody sees a minimised game, but one that is closing has work to end.
            if (game.Application.IsPaused && quitting is null)
            {
                Thread.Sleep(HiddenMilliseconds);
                game.Rest();
                continue;
            }
            double now = Demo is null ? Window.Now : NextOfDemo();
            while (_pacer.Next(now))
                game.Step();
            if (QuickSound is not null && Begun is null && Demo is { Shot: null })
            {
                // Covers wait until they were seen.
                game.Screens.Layout();
                game.PictureShown();
                Thread.Sleep(1);
            }
            else
                Draw();
        }
    }

    /// <summary>
    /// A demo waits for slow pictures, for those that are saved and for the server, or it would show something else
    /// each time.
    /// </summary>
    double NextOfDemo()
    {
        const double LongestPicture = 1 / 60.0;
        double now = Window.Now;
        // What is asked before the first picture leaves after it.
        if (Begun is not null || DemoLine is not { IsDue: true })
            _played += Math.Min((now - _lastPicture) * (QuickSound is null ? 1 : QuickTime.Speed), LongestPicture);
        _lastPicture = now;
        return _played;
    }

    Task Quit()
    {
        game.Enter();
        try
        {
            return game.Application.Quit();
        }
        finally
        {
            game.Leave();
        }
    }

    void Draw()
    {
        game.Enter();
        try
        {
            game.Screens.Layout();
            _sprites.Clear();
            _lights.Clear();
            _sprites.Window = _lights.Window = renderer.Fit.Window;
            game.Drawing.Draw(_sprites, _lights, renderer.Fit);
            game.Screens.Draw(_sprites);
            renderer.Draw(_sprites, _lights, game.Drawing.Dark, game.Drawing.Beyond);
        }
        finally
        {
            game.Leave();
        }
        if (Demo?.Shot is { } file)
        {
            try
            {
                Demo.ShotSaved(isEmpty: !renderer.Save(file));
            }
            catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
            {
                throw Demo.Mistake(problem.Message);
            }
        }
        window.Show(game.Application.PicturesPerSecond);
        game.PictureShown();
        if (Begun is { } begun && game.Scenes.Active is not null)
        {
            Begun = null;
            begun();
        }
    }
}
