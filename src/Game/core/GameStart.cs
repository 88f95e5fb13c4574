using System.Security.Cryptography;
using Audio.BGM;
using Audio.SFX;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Puts a game together. The desktop program, the tests and the bot all begin here.</summary>
public static class GameStart
{
    const string Managers = "managers",
        TransitionCanvas = "transition-canvas",
        ScenePrefix = "scene-";

    /// <summary>Reads all content. Look at its mistakes before you start a game with it.</summary>
    public static Content ReadContent(string folder, PictureBook pictures, SoundBook sounds) =>
        ReadContent(folder, pictures, sounds, out _);

    public static Content ReadContent(
        string folder,
        PictureBook pictures,
        SoundBook sounds,
        out ContentReader reader,
        bool isChecked = false
    ) =>
        ReadContent(folder, Task.FromResult(pictures), Task.FromResult(sounds), out reader, Task.FromResult(isChecked));

    /// <summary>Begins to read while pictures and sounds are still being read.</summary>
    /// <param name="reader">Reads single files again while the game runs, unless they are known to be right.</param>
    /// <param name="isChecked">Nothing has changed since all of it was found to be right.</param>
    public static Content ReadContent(
        string folder,
        Task<PictureBook> pictures,
        Task<SoundBook> sounds,
        out ContentReader reader,
        Task<bool> isChecked
    )
    {
        Task<SoundDatabase> effects = Task.Run(() => SoundDatabase.Read(sounds.GetAwaiter().GetResult()));
        reader = new ContentReader(
            folder,
            [typeof(GameStart).Assembly, typeof(Component).Assembly, typeof(ContentRecord).Assembly],
            new TemplateFormat(whenNeeded: isChecked)
        )
        {
            IsChecked = isChecked,
        }
            .Names<Picture>(name => pictures.GetAwaiter().GetResult().Find(name, out Picture? picture) ? picture : null)
            .Names<SoundClip>(name => sounds.GetAwaiter().GetResult().Find(name))
            .Names<SoundDatabase>(_ => effects.GetAwaiter().GetResult());
        // The first hash loads a library of the system. Here no step of the game waits for that.
        _ = Task.Run(static () => SHA256.HashData([]));
        return reader.Read();
    }

    /// <summary>
    /// Builds the templates that a game needs next, while another thread builds its managers.
    /// </summary>
    public static void Prepare(Content content, string scene)
    {
        foreach (string name in new[] { TransitionCanvas, ScenePrefix + scene })
            content.Find<Template>(name)?.Prepare();
    }

    public static Game Make(GameParts parts, string scene)
    {
        var game = new Game(parts.WallClock, parts.Log);
        var store = new KeyValueStore(parts.Files);
        AddParts(game, parts, store);
        AddTexts(game, parts, store);
        AddAccounts(game, parts);
        MakeSound(parts);
        // Needed before the first picture, since it sets how many pictures a second the player wants.
        _ = FrameSetter.Instance;
        game.Add(new GridRepository());
        game.Add<IEventLoot>(new EventLoot());
        // These outlive all scenes; the canvas hides one while the next one comes.
        parts.Content.Get<Template>(Managers).Copy();
        parts.Content.Get<Template>(TransitionCanvas).Copy();
        game.Add(new ManagerList());
        if (parts.Language is null)
            SaveLoadDataManager.ApplyPreferredLocaleFromPlayerPrefEarly();
        DefineScenes(game, parts.Content, scene);
        game.Scenes.Load(scene);
        ListenToPointer(game, parts.Input);
        return game;
    }

    static void AddParts(Game game, GameParts parts, KeyValueStore store)
    {
        game.Add(parts.Content);
        foreach (ContentMistake warning in parts.Content.Warnings)
            Log.Warning($"[content] {warning}");
        game.Add(parts.Pictures);
        game.Add(new ReceivedPictures(parts.Surface));
        game.Add(parts.Desktop);
        game.Add(parts.Files);
        if (parts.Save is not null)
            game.Add(parts.Save);
        game.Add(store);
        AnalyticsJournal journal = parts.Journal ?? new(new EventFile(parts.Files));
        journal.GoOn(game.Clock);
        game.Add(journal);
        game.Add(parts.Surface);
        game.Add(parts.Input);
        game.Add(new PlayerInputAction(parts.Input));
        game.Add(parts.Chance);
        game.Add(parts.Sound);
        game.Add(parts.Sounds);
        game.Application.IsDeveloper = parts.IsDeveloper;
        if (parts.TeachesNewcomers)
            game.Add(new FirstLessons.School());
        if (parts.TellsNews)
        {
            game.Add<IDailyGifts>(new ArrivalGifts());
            game.Add<INoticeBoard>(new ArrivalNews());
        }
    }

    static void AddTexts(Game game, GameParts parts, KeyValueStore store)
    {
        var texts = new Texts(parts.Content);
        texts.Language = parts.Language
            ?? MorvekSystemLocaleSelector.GetStartupLocale(texts.Languages, store)
            ?? Texts.English;
        var letters = new Letters(parts.Fonts, parts.Surface, parts.Pictures) { OwnFont = texts.Font };
        foreach (NamedMark named in parts.Content.All<NamedMark>())
            letters.Marks[named.Name] = named.mark;
        texts.Changed += () => letters.OwnFont = texts.Font;
        game.Add(texts);
        game.Add(letters);
    }

    static void AddAccounts(Game game, GameParts parts)
    {
        game.Add(new ServerConnection(parts.Http, game.Clock) { Network = parts.Network, Opens = parts.NetworkOpens });
        game.Add(parts.Accounts);
        var players = new IdentityService(parts.Files, parts.Accounts);
        game.Add(players);
        game.StepBegins += players.KeepKeys;
        game.Application.Quitting += players.KeepKeysForGood;
        if (parts.LoginPage is { } page)
            game.Add<IAccountLogins>(new AccountLogins(page));
        BackendEndpoints.SetRuntimeOverride(parts.ServerAddress);
    }

    /// <summary>
    /// Makes a scene of each template whose name begins with <see cref="ScenePrefix"/>. If the game begins with any
    /// other template, that one is shown alone.
    /// </summary>
    static void DefineScenes(Game game, Content content, string first)
    {
        foreach (Template template in content.All<Template>())
            if (template.Name.StartsWith(ScenePrefix, StringComparison.Ordinal))
                game.Scenes.Define(template.Name[ScenePrefix.Length..], () => template.Make().Object);
        if (!game.Scenes.Has(first) && content.Find<Template>(first) is { } alone)
            game.Scenes.Define(first, () => MakeAlone(alone));
    }

    static void ListenToPointer(Game game, Input input)
    {
        input.IsCovered = game.Screens.Covers;
        input.PointerDown += game.Screens.Down;
        input.PointerMoved += game.Screens.Move;
        input.PointerUp += game.Screens.Up;
        input.PointerLost += game.Screens.Lose;
        input.Scrolled += game.Screens.Scroll;
    }

    /// <summary>
    /// One screen alone, as its designer wants to see it: on a canvas and, if it is a popup, open. The popups and
    /// messages that the screen itself opens are seen too.
    /// </summary>
    static SceneObject MakeAlone(Template template)
    {
        SceneObject screen = template.Make().Object;
        if (screen.Get<Box>() is null || screen.GetInChildren<PopupCanvasManager>(alsoInactive: true) is not null)
            return screen;
        SceneObject scene = SceneObject.Detached(template.Name);
        if (screen.Get<Canvas>() is null)
        {
            SceneObject canvas = SceneObject.Detached("Canvas");
            canvas.Add(new Box { fill = new(0, 0, 0, 0) });
            canvas.Add(new Canvas());
            canvas.SetParent(scene);
            screen.SetParent(canvas);
        }
        else
            screen.SetParent(scene);
        Game.Of<Content>().Get<Template>("popup-canvas").Make().Object.SetParent(scene);
        if (screen.Get<PopupUI>() is { } popup)
            // This is also called for later scenes, when the popup has gone.
            screen.Game.Scenes.Loaded += _ =>
            {
                if (popup.IsAlive)
                    popup.Open();
            };
        return scene;
    }

    /// <summary>Sound outlives all scenes, so that music and taps go on from one to the next.</summary>
    static void MakeSound(GameParts parts)
    {
        new SceneObject("SoundManager").Add(
            new SoundManager
            {
                soundDatabase = parts.Content.Get<SoundDatabase>("effects"),
                bgmCatalog = parts.Content.Get<BgmCatalogAsset>("catalog"),
            }
        );
    }
}
