using Engine;

/// <summary>Window, sound device and content, which live as long as the program, and the games that run on them.</summary>
sealed class Desktop : IDisposable
{
    const string FirstScene = "playground";

    readonly Options _options;
    readonly PlayerFolder _folder;
    readonly Window _window;
    readonly SpriteRenderer _renderer;
    readonly PictureBook _pictures;
    readonly SoundBook _sounds;
    readonly Content _content;
    readonly ContentReader _reader;
    readonly Fonts _fonts;
    readonly SoundMixer _mixer = new(TimeProvider.System);
    readonly TaskQueue _tasks = new();

    public Desktop(Options options, PlayerFolder player)
    {
        (_options, _folder) = (options, player);
        string folder = ContentFolder.Find(), baked = PictureBook.FindFolder();
        // All is read beside the opening of the window, which must stay on the first thread.
        Task<AtlasPage[]> pages = Task.Run(() => AtlasPage.ReadAll(baked));
        Task<SoundBook> allSounds = Task.Run(() => SoundBook.Load(baked));
        Task<(PictureBook, SoundBook, Content, ContentReader)> content = Task.Run(async () =>
        {
            PictureBook pictures = PictureBook.Load(baked, Path.Combine(folder, "art", "clips"));
            SoundBook sounds = await allSounds;
            return (pictures, sounds, GameStart.ReadContent(folder, pictures, sounds, out ContentReader reader), reader);
        });
        _fonts = new Fonts(Path.Combine(folder, "fonts"));
        _window = Window.Open("Game", options.Size.Width, options.Size.Height);
        _renderer = new SpriteRenderer();
        _renderer.Resize(options.Size.Width, options.Size.Height);
        _renderer.SetPages(pages.GetAwaiter().GetResult());
        (_pictures, _sounds, _content, _reader) = content.GetAwaiter().GetResult();
    }

    /// <summary>The exit code of the program.</summary>
    public int Run()
    {
        if (_content.Mistakes.Count > 0)
        {
            foreach (ContentMistake mistake in _content.Mistakes) Console.Error.WriteLine(mistake);
            if (_options.Demo is null) MistakeList.Show(_content.Mistakes, _window, _renderer, _fonts);
            return 1;
        }
        string? scene = _options.Screen ?? FirstScene;
        if (_options.Screen is { } screen && _content.Find<Template>(screen) is null)
        {
            Console.Error.WriteLine($"There is no screen \"{screen}\".");
            return 2;
        }
        using var speaker = new Speaker(_mixer, problem => Log.Error("[sound] the game is silent", problem));
        using ContentWatcher? saved = _options.IsDeveloper ? new ContentWatcher(ContentFolder.Find()) : null;
        while (scene is not null) scene = Play(scene, saved);
        return 0;
    }

    public void Dispose() => _window.Dispose();

    /// <summary>One game, from its first scene to its end; answers with the scene of the next, if it is to begin anew.</summary>
    string? Play(string scene, ContentWatcher? saved)
    {
        var parts = new GameParts
        {
            Surface = _renderer, Files = _folder.Files, Save = _folder.Save, Content = _content, Pictures = _pictures, Fonts = _fonts, Sound = _mixer, Sounds = _sounds,
            Tasks = _tasks, Chance = _options.Seed is { } seed ? new SeededChance(seed) : new FreeChance(), WallClock = TimeProvider.System, Language = _options.Locale,
        };
        using Game game = GameStart.Make(parts, scene);
        if (saved is not null)
        {
            var changed = new ChangedContent(_reader);
            game.StepBegins += () => { if (saved.Take() is { Length: > 0 } paths) changed.Read(paths); };
        }
        new GameLoop(_window, _renderer, game, parts.Input) { Demo = _options.Demo is { } file ? new Demo(file, parts.Input, game) : null, TellsStart = _options.IsDeveloper }.Run();
        return game.Application.RestartScene;
    }
}
