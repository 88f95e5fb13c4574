using System.Diagnostics;
using System.Globalization;
using System.Runtime;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Boot;

/// <summary>
/// Sound device, content and network, which live as long as the program, and the games that run on them. Everything
/// that takes time is begun in the constructor, side by side. <see cref="Run"/> then waits for the first game, and
/// plays one game after the other until none wants to begin anew.
/// </summary>
sealed class Desktop : IDisposable
{
    readonly Options _options;
    readonly PlayerFolder _folder;
    readonly Task<KnownStart?> _start;
    readonly SpriteRenderer _renderer;
    readonly Task<GameFiles> _files;
    readonly Fonts _fonts;
    readonly SoundMixer _mixer;
    readonly Task<Network> _network;
    readonly AnalyticsJournal _journal;
    readonly AccountPassage _accounts = new();
    readonly Lazy<string> _firstScene;
    readonly Task<Game?> _firstGame;
    readonly TaskCompletionSource _firstPicture = new(TaskCreationOptions.RunContinuationsAsynchronously);
    Speaker? _speaker;
    int _demoPlayed;
    bool _hasFocus = true,
        _isMinimised,
        _isLossTold;

    public Desktop(Options options, PlayerFolder player, Task<KnownStart?> start, Task<GameFiles> files)
    {
        _options = options;
        _folder = player;
        _start = start;
        _files = files;
        _journal = new(new EventFile(player.Files));
        // At ten times the speed there is nothing worth hearing.
        _mixer = options.IsQuick ? new(isSilent: true) : new(new WindowTime());
        _network = Task.Run(() =>
            new Network(player.Place, options.IsDeveloper, options.IsQuick ? new QuickTime() : TimeProvider.System)
        );
        _fonts = new Fonts(Path.Combine(ContentFolder.Find(), "fonts"));
        _firstScene = new(() =>
            options.Screen ?? (options.Demo is null ? StartScene.Choose(player.Files) : GameSceneBootstrapper.Scene)
        );
        _renderer = new SpriteRenderer(
            GameFiles.ReadBaked("pictures", () => new PicturePixels(PictureBook.FindFolder()))
        );
        _firstGame = Task.Run(MakeFirst);
    }

    GameFiles Files => _files.GetAwaiter().GetResult();

    /// <summary>The exit code of the program.</summary>
    public int Run(Window window)
    {
        window.ShowIcon(Path.Combine(PictureBook.FindFolder(), "icon.png"));
        _renderer.Begin();
        _renderer.Resize(window.Size.Width, window.Size.Height);
        if (_firstGame.GetAwaiter().GetResult() is not { } first)
            return Refuse(window);
        using ContentWatcher? saved = _options.IsDeveloper ? ContentWatcher.Start(ContentFolder.Find()) : null;
        string? scene = Play(window, first, _firstScene.Value, saved);
        while (scene is not null)
            scene = Play(window, Make(scene), scene, saved);
        return 0;
    }

    public void Dispose()
    {
        _start.GetAwaiter().GetResult()?.Dispose();
        _speaker?.Dispose();
        _network.GetAwaiter().GetResult().Dispose();
    }

    /// <summary>Runs while the window opens. Null when there is nothing to play.</summary>
    async Task<Game?> MakeFirst()
    {
        Content content = (await _files).Content;
        bool isThere =
            _options.Screen is not { } screen
            || (content.Find<Template>("scene-" + screen) ?? content.Find<Template>(screen)) is not null;
        if (!isThere || content.Mistakes.Count > 0)
            return null;
        _ = Task.Run(() => GameStart.Prepare(content, _firstScene.Value));
        return Make(_firstScene.Value);
    }

    Game Make(string scene)
    {
        Game game = GameStart.Make(Parts(), scene);
        // The thread that plays the game enters it again.
        game.Leave();
        return game;
    }

    /// <summary>Says why there is nothing to play.</summary>
    int Refuse(Window window)
    {
        if (Files.Content.Mistakes is not { Count: > 0 } mistakes)
        {
            Console.Error.WriteLine($"There is no screen \"{_options.Screen}\".");
            return 2;
        }
        foreach (ContentMistake mistake in mistakes)
            Console.Error.WriteLine(mistake);
        if (_options.Demo is null)
            MistakeList.Show(mistakes, window, _renderer, _fonts);
        return 1;
    }

    /// <summary>
    /// One game, from its first scene to its end; answers with the scene of the next, if it is to begin anew.
    /// </summary>
    string? Play(Window window, Game made, string scene, ContentWatcher? saved)
    {
        using Game game = made;
        game.Enter();
        // The window only reports changes, and the last one went to the previous game. The player may have minimised
        // the window while signing in with a browser.
        game.Application.SetFocus(_hasFocus);
        game.Application.SetPaused(_isMinimised);
        game.Add<IHapticProvider>(new GamepadHaptics());
        Texts texts = Game.Of<Texts>();
        texts.Changed += NameWindow;
        NameWindow();
        game.StepBegins += () => _speaker?.Look(Window.Now);
        BackgroundSignIn.Recognise();
        Input input = Game.Of<Input>();
        if (saved is not null)
            Follow(saved, game);
        Demo? demo = _options.Demo is { } file ? new Demo(file, input, game, _demoPlayed) : null;
        new GameLoop(window, _renderer, game, input)
        {
            Demo = demo,
            DemoPace = demo is null ? null : new(new DemoLine(game.Clock), _options.IsQuick ? QuickTime.Speed : 1),
            QuickSound = _options.IsQuick ? _mixer : null,
            Begun = () => Begun(scene),
        }.Run();
        _demoPlayed = demo?.Played ?? 0;
        (_hasFocus, _isMinimised) = (game.Application.HasFocus, game.Application.IsPaused);
        return game.Application.RestartScene;

        void NameWindow() => window.Title = texts.Get("game.name");
    }

    /// <summary>Applies content files as soon as a developer saves them.</summary>
    void Follow(ContentWatcher saved, Game game)
    {
        var changed = new ChangedContent(Files.Reader);
        game.StepBegins += () =>
        {
            if (saved.Take() is { Length: > 0 } paths)
                changed.Read(paths);
        };
    }

    GameParts Parts()
    {
        Network network = _network.GetAwaiter().GetResult();
        var desktop = new SystemDesktop(network.RealAddress);
        bool isUsualStart = _options is { Demo: null, Screen: null };
        return new()
        {
            Surface = _renderer,
            Desktop = desktop,
            Files = _folder.Files,
            Save = _folder.Save,
            Journal = _journal,
            Accounts = _accounts,
            Content = Files.Content,
            Pictures = Files.Pictures,
            Fonts = _fonts,
            Sound = _mixer,
            Sounds = Files.Sounds,
            Chance = _options.Seed is { } seed ? new SeededChance(seed) : new FreeChance(),
            WallClock = TimeProvider.System,
            Language = _options.Locale,
            Http = network.Http,
            LoginPage = new ProviderLogin(network.Http, TimeProvider.System, desktop.Open),
            Network = Network.Reach,
            NetworkOpens = _firstPicture.Task,
            ServerAddress = _options.Server,
            IsDeveloper = _options.IsDeveloper,
            TeachesNewcomers = _options.HasLessons || isUsualStart,
            TellsNews = _options.HasNews || isUsualStart,
        };
    }

    async Task SignIn()
    {
        await BackgroundSignIn.SignInAsync();
        // A player whose key is lost plays on, but the server has nothing to tell about him.
        if (AuthManager.Instance.IsServerSessionReady)
            GameInitializationManager.Instance.KickPostAuthWarmup("camp");
    }

    /// <summary>A game that begins anew before the player could read it tells it again.</summary>
    async Task TellLoss()
    {
        if (!_isLossTold && await _network.GetAwaiter().GetResult().Loss is { } isLost)
            SaveLoadDataManager.Instance.Trouble.TellDamagedAccounts(isLost, () => _isLossTold = true);
    }

    void Begun(string scene)
    {
        if (_firstPicture.TrySetResult())
            FirstBegun();
        TellLoss().Watch("telling of lost accounts");
        // The title signs in by itself, since it has to ask the player first.
        if (scene is not (StartScene.Boot or StartScene.Title))
            SignIn().Watch("sign-in");
        // The boot scene asks by itself, but a start that leads straight into the game skips it.
        if (scene == GameSceneBootstrapper.Scene)
            StartupGateRuntimeMonitor.AskBesideGame().Watch("startup gate");
    }

    void FirstBegun()
    {
        using Process self = Process.GetCurrentProcess();
        Log.Info(
            string.Create(
                CultureInfo.InvariantCulture,
                $"[window] first picture after {(DateTime.Now - self.StartTime).TotalSeconds:0.00} s in "
                    + $"{_renderer.DrawCalls} draw calls; {self.TotalProcessorTime.TotalSeconds:0.00} s of work, "
                    + $"{self.WorkingSet64 >> 20} MB in memory, {GC.GetTotalAllocatedBytes() >> 20} MB allocated, "
                    + $"{JitInfo.GetCompiledMethodCount()} methods compiled"
            )
        );
        MemoryOfStart.LetGo();
        _start.GetAwaiter().GetResult()?.End();
        // On some systems each of these takes a while.
        if (!_options.IsQuick)
        {
            Window.FindGamepads();
            _speaker = new(_mixer, problem => Log.Error("[sound] the game is silent", problem));
        }
        // The first picture is still dark, so nobody sees the pause. Twice, since the usual collections pass over only
        // what has outlived two of them.
        for (int times = 0; times < 2; times++)
            GC.Collect(1);
        // Reading the sounds any earlier would take disk and cores from the first picture.
        _ = Files.Sounds.ReadAll();
    }
}
