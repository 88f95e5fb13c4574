using System.Numerics;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The real game without a window: real scenes, real content, a clock stepped by hand, presses sent as a player's. Each
/// begins with an empty save and its own seed. What else a test can do with it lies in <see cref="Placing"/>,
/// <see cref="SignIns"/> and <see cref="Ways"/>.
/// </summary>
public sealed partial class GameDriver : IDisposable
{
    // Reading them takes longer than most tests, and nobody can change them.
    static readonly Lazy<(PictureBook Pictures, SoundBook Sounds, Content Content, Fonts Fonts)> _shared = new(() =>
    {
        string folder = ContentFolder.Find();
        PictureBook pictures = PictureBook.Load(PictureBook.FindFolder(), Path.Combine(folder, "art", "clips"));
        SoundBook sounds = SoundBook.Load(PictureBook.FindFolder());
        return (pictures, sounds, Read(pictures, sounds), new Fonts(Path.Combine(folder, "fonts")));
    });

    readonly GameParts _parts;
    readonly bool _stepsSound;
    readonly ServerConnection _connection;

    GameDriver(GameParts parts, HttpMessageHandler server, string scene, bool stepsSound)
    {
        _parts = parts;
        _stepsSound = stepsSound;
        Game = GameStart.Make(parts, scene);
        _connection = Game.Of<ServerConnection>();
        _connection.Line = Server;
        if (server is OwnServer own)
            own.Game = Game;
        // The scene is made in the first, and shown in the second.
        Step();
        Step();
    }

    /// <summary>For tests that need no whole game.</summary>
    public static Content SharedContent => _shared.Value.Content;

    public Game Game { get; }
    public TestLog Log => (TestLog)_parts.Log;
    public Content Content => _parts.Content;

    /// <summary>Reads content that a test may change before it starts a game with it, which takes a while.</summary>
    public static Content ReadContent() => Read(_shared.Value.Pictures, _shared.Value.Sounds);

    public Input Input => _parts.Input;
    public SteppedLine Server { get; } = new();

    /// <summary>
    /// Goes on from the world map as soon as it opens, since most tests are about what comes after it.
    /// </summary>
    public bool SkipsMap { get; set; } = true;

    /// <summary>The name of the effect that began last.</summary>
    public string? NewestSound => Find<SoundManager>().NewestSfx?.Name;

    /// <summary>What the player reads in short messages now, a line for each; empty while there is none.</summary>
    public string Message
    {
        get
        {
            SystemMessages messages = Find<PopupCanvasManager>().messages;
            return string.Join(
                '\n',
                new[] { messages.systemMessageUI, messages.systemMessageUIType2 }
                    .Where(static message => message.IsShowing)
                    .Select(static message => message.messageText.Value)
            );
        }
    }

    /// <summary>The cell of the room in that column and row; (0, 0) is at the lower left.</summary>
    public Grid this[int x, int y] =>
        Game.Of<GridRepository>().GetGridAt(x, y) ?? throw new ArgumentOutOfRangeException($"({x}, {y})");

    /// <param name="sound">
    /// Left out, sounds pass unheard. A test that gives a mixer has to take the samples out of it.
    /// </param>
    /// <param name="journal">
    /// What analytics are told. A game that begins after another in the same program gets the same one.
    /// </param>
    /// <param name="teaches">Whether a new player begins with the lessons. Otherwise he begins in the camp.</param>
    /// <param name="page">The page on which the player signs in; left out, he can only be a guest.</param>
    /// <param name="server">Left out, it is the real one, made when it is first asked.</param>
    /// <param name="accounts">A game that begins after another in the same program gets the same one.</param>
    /// <param name="content">What <see cref="ReadContent"/> has read; left out, it is that of the game.</param>
    public static GameDriver Start(
        string scene = "ground",
        int seed = 1,
        IFiles? files = null,
        string language = "ko",
        SoundMixer? sound = null,
        HttpMessageHandler? server = null,
        TimeProvider? wallClock = null,
        bool isDeveloper = false,
        AnalyticsJournal? journal = null,
        bool teaches = false,
        ILoginPage? page = null,
        bool tellsNews = false,
        AccountPassage? accounts = null,
        Content? content = null
    )
    {
        server ??= new OwnServer();
        return new(
            new GameParts
            {
                Surface = new TestSurface(),
                Desktop = new TestDesktop(),
                Files = files ?? new ForgetfulFiles(),
                Content = content ?? _shared.Value.Content,
                Pictures = _shared.Value.Pictures,
                Fonts = _shared.Value.Fonts,
                Sound = sound ?? new SoundMixer(isSilent: true),
                Sounds = _shared.Value.Sounds,
                Chance = new SeededChance(seed),
                Log = new TestLog(),
                Language = language,
                WallClock = wallClock,
                IsDeveloper = isDeveloper,
                Journal = journal,
                TeachesNewcomers = teaches,
                TellsNews = tellsNews,
                LoginPage = page,
                Accounts = accounts ?? new(),
                Http = new HttpClient(server) { Timeout = Timeout.InfiniteTimeSpan },
            },
            server,
            scene,
            stepsSound: sound is null
        );
    }

    public void Step()
    {
        StepUnseen();
        Show();
    }

    /// <summary>Makes all steps that have ended by then, and one picture, as a window does.</summary>
    public void StepToPicture(double seconds)
    {
        while ((Game.Clock.Step + 1) / (double)Clock.StepsPerSecond <= seconds)
            StepUnseen();
        Show();
    }

    /// <summary>
    /// Shows a picture for every second step, as most windows do: placing all boxes takes longer than the step.
    /// </summary>
    public void Run(float seconds)
    {
        for (int steps = (int)MathF.Ceiling(seconds * Clock.StepsPerSecond - 0.001f); steps > 0; steps--)
        {
            StepUnseen();
            if (steps % 2 == 1)
                Show();
        }
    }

    /// <param name="maxSeconds">Of the game's time, with which disk and server keep up.</param>
    /// <param name="step">
    /// What is done until then, again and again. It has to include the step itself, which is all when this is left out.
    /// </param>
    /// <param name="what">What is awaited, for the message when it never happens.</param>
    public void StepUntil(Func<bool> happened, float maxSeconds, Action? step = null, string what = "It")
    {
        Action next = step ?? Step;
        for (double end = Game.Clock.RealTime + maxSeconds; !happened(); next())
            if (Game.Clock.RealTime >= end)
                throw new TimeoutException($"{what} did not happen within {maxSeconds} s: {Whereabouts.Describe()}.");
    }

    /// <summary>Lets a minimised game rest: it takes no step, but its requests are answered.</summary>
    public void Rest()
    {
        if (_connection.UnderWay > 0)
            Server.Exchange(_connection, Game.Clock.RealTime);
        Game.Rest();
    }

    /// <summary>Plays until the save is on the disk.</summary>
    public void FinishSaving()
    {
        if (!Ask(_ => Find<SaveLoadDataManager>().SaveToDisk()))
            throw new InvalidOperationException("The save did not reach the disk.");
    }

    public T Find<T>(bool alsoInactive = false)
        where T : class =>
        Game.Scenes.Find<T>(alsoInactive)
        ?? throw new InvalidOperationException($"There is no {typeof(T).Name} in the scene.");

    /// <summary>Everything of that kind in the game, whichever scene it belongs to.</summary>
    public List<T> FindAll<T>(bool alsoInactive = false)
        where T : class
    {
        List<T> found = [];
        Game.Tree.Root.GetAllInChildren(found, alsoInactive);
        return found;
    }

    /// <summary>Gathers the newest sound of each step from now on.</summary>
    public List<string?> Listen()
    {
        var heard = new List<string?>();
        Game.StepBegins += () => heard.Add(NewestSound);
        return heard;
    }

    /// <summary>The screen of that kind. One that the scene lacks is made from its own template.</summary>
    public T Open<T>()
        where T : Component
    {
        T screen = Game.Scenes.Find<T>(alsoInactive: true)
            ?? Content
                .All<Template>()
                .First(template =>
                    !template.Name.StartsWith("scene-", StringComparison.Ordinal) && template.Get<T>() is not null
                )
                .Copy()
                .GetInChildren<T>(alsoInactive: true);
        screen.Object.IsOn = true;
        Step();
        return screen;
    }

    /// <summary>Opens the popup, and waits until it lies still and hears presses.</summary>
    public T OpenPopup<T>()
        where T : PopupUI
    {
        T popup = Popups.Open<T>();
        Run(0.5f);
        return popup;
    }

    /// <summary>The manager of that kind. Scenes that need none have none, so a test may bring its own.</summary>
    public T Manager<T>()
        where T : Singleton<T>, new() =>
        Singleton<T>.InstanceOrNone ?? new SceneObject(typeof(T).Name).Add(new T { autoCreateIfMissing = false });

    /// <summary>Fails the test when the game has logged errors that the test hasn't cleared.</summary>
    public void Dispose()
    {
        Game.Dispose();
        _parts.Http.Dispose();
        if (Log.Errors.Count > 0)
            throw new InvalidOperationException(string.Join("\n", Log.Errors));
    }

    /// <summary>Plays until the call has ended, and returns its result.</summary>
    public T Ask<T>(Func<CancellationToken, Task<T>> call)
    {
        Task<T> answer = call(CancellationToken.None);
        Ask((Task)answer);
        return answer.GetAwaiter().GetResult();
    }

    /// <summary>Plays until the call has ended.</summary>
    public void Ask(Func<CancellationToken, Task> call) => Ask(call(CancellationToken.None));

    void Ask(Task call)
    {
        const int LongestCallSeconds = 60;
        StepUntil(() => call.IsCompleted, LongestCallSeconds);
        call.GetAwaiter().GetResult();
    }

    void StepUnseen()
    {
        // Disk and other threads keep time with the game, as the server does: steps made by hand are far quicker than
        // all of them.
        Game.Find<LocalSaveWriter>()?.FinishWriting();
        Game.Find<SideWork>()?.Finish();
        // Only a game that closes waits for what it has told of itself.
        if (Game.Application.IsQuitting)
            Game.Find<AnalyticsJournal>()?.Sink.Finished.Wait();
        (_parts.LoginPage as PlayedPage)?.FinishVisit();
        if (_connection.UnderWay > 0)
            Server.Exchange(_connection, Game.Clock.RealTime);
        Input.Begin((Game.Clock.Step + 1) / (double)Clock.StepsPerSecond);
        Game.Step();
        if (
            SkipsMap
            && TransitionCanvasManager.InstanceOrNone?.worldMapUI
                is { Object.IsOn: true, touchToClosePanel.Object.IsOn: false } map
        )
            map.Close();
        if (_stepsSound)
            _parts.Sound.Step(Clock.StepSeconds);
    }

    void Show()
    {
        Game.Screens.Layout();
        Game.PictureShown();
    }

    static Content Read(PictureBook pictures, SoundBook sounds)
    {
        string folder = ContentFolder.Find();
        Content content = GameStart.ReadContent(
            folder,
            pictures,
            sounds,
            out _,
            CheckedContent.IsMarked(folder, PictureBook.FindFolder())
        );
        return content.Mistakes.Count == 0
            ? content
            : throw new InvalidOperationException("The content is wrong:\n" + string.Join("\n", content.Mistakes));
    }
}
