/*
 * Makes one new device after the other until the wanted number of power cuts is used up. For each,
 * TryOne runs one to three games in BeginAndBreakOff, which are cut off during or shortly after
 * the sign-in, and then two undisturbed ones in LookWhoPlays, which do the checking. NewPlayer
 * carries what the device has learned from game to game, and Witness sits between device and
 * server and collects the guest secrets that were sent. All devices share one server, one clock
 * and one source of chance.
 */
using System.Collections.Concurrent;
using Engine;
using OutGame.Auth;
using OutGame.Boot;

/// <summary>
/// A new player starts the game, and the power fails at random moments while his account is being made, up to three
/// times in a row and over all kinds of lines. In the end there must be a single guest account for this device, and the
/// save must belong to it.
/// </summary>
sealed class SignInKills(int kills)
{
    const int MostCalls = 90,
        MostSteps = 4 * Clock.StepsPerSecond;
    const float LongestEntrySeconds = 120;

    /// <summary>
    /// The fixed seed gives the same sequence of random numbers in each run.
    /// </summary>
    readonly Random _chance = new(7);
    readonly WallClock _wall = new();
    readonly Findings _wrong = new();
    OwnServer _server;
    int _devices,
        _unfinished,
        _played,
        _left;

    [Trial("--sign-in-kills", "cuts the power while a new player gets his account, and checks that he keeps it")]
    public static int Run(int kills = 5) => new SignInKills(kills).Try();

    int Try()
    {
        using OwnServer server = _server = new(_wall);
        // Counts power cuts and not devices, so the number of devices depends on how many cuts
        // each of them gets.
        _left = kills;
        while (_left > 0)
            TryOne();
        return _wrong.Tell(
            new
            {
                kills,
                devices = _devices,
                unfinished = _unfinished,
                played = _played,
            }
        );
    }

    /// <summary>Signs in, unless the title does it by itself.</summary>
    static Task SignIn(GameDriver driver) =>
        driver.Game.Scenes.ActiveName == GameSceneBootstrapper.Scene
            ? BackgroundSignIn.SignInAsync()
            : Task.CompletedTask;

    static void Step(Device device, GameDriver driver)
    {
        // Pressed in each step, because the popup may appear at any time; while there is none,
        // nothing happens.
        driver.Game.Scenes.Find<TitleTermsPopupController>()?.agreeAllAndStartButton.Press();
        device.Step();
    }

    void TryOne()
    {
        _devices++;
        // The files belong to the device and outlive its games, so a later game finds just what
        // the earlier ones got onto the disk.
        var files = new ForgetfulFiles();
        var line = new Witness(_server, files);
        var player = new NewPlayer(new Device(_chance, _wall, line) { Files = files });
        // Draws 1 to 3 cuts, but never more than are left: with 2 left and 3 drawn, the device
        // gets 2.
        for (int inARow = _chance.Next(1, 4); inARow > 0 && _left > 0; inARow--, _left--)
            player.Device.Live(StartScene.Choose(files), _devices, driver => BeginAndBreakOff(driver, player));
        if (player.HasPlayed)
            _played++;
        // The first start finds out who plays if no earlier game did, and the second must then
        // find the same account again.
        for (int start = 0; start < 2; start++)
            player.Device.Play(StartScene.Choose(files), _devices, driver => LookWhoPlays(driver, player, line));
    }

    void BeginAndBreakOff(GameDriver driver, NewPlayer player)
    {
        Device device = player.Device;
        // Two limits end this game, a number of calls and a number of steps, and whichever comes
        // first wins. So the cut can fall between two calls as well as in one.
        device.CutAt(_chance.Next(1, MostCalls));
        driver.Server.LostAnswers = _chance.Next(3);
        driver.Server.IsDouble = _chance.Next(3) == 0;
        driver.Server.IsCut = _chance.Next(5) == 0;
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        Task<bool>? saved = null;
        SignIn(driver).Watch("signing in");
        for (int steps = _chance.Next(1, MostSteps); steps > 0 && device.HasPower; steps--)
        {
            Step(device, driver);
            // The power may have failed in this step.
            if (!device.HasPower)
                break;
            // Keeps the first account that the device learned. A later game that gets another one
            // doesn't overwrite it, so LookWhoPlays notices the change.
            if (AuthManager.Instance.IsServerSessionReady)
                player.Uid ??= AuthRuntimeContext.Uid;
            // Saves once in each game, as soon as the game allows it, and leaves a mark in the
            // save that can be recognised later.
            if (saved is null && save.CanSave)
            {
                save.MarkCampBonfireInteractCompleted();
                saved = save.SaveToDisk();
            }
            // Stays true once a save has succeeded in any game of this device. A save that was
            // still running when the power failed doesn't count, since nobody can say whether it
            // got through.
            player.HasPlayed |= saved is { IsCompletedSuccessfully: true, Result: true };
        }
        // Has to be read before the cut, while the game still shows how far it came.
        if (!AuthManager.Instance.IsServerSessionReady)
            _unfinished++;
        // Cuts the power even if the calls never ran out, so each of these games ends abruptly.
        device.Cut();
    }

    void LookWhoPlays(GameDriver driver, NewPlayer player, Witness line)
    {
        Task entry = SignIn(driver);
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        // The session, the save and the player become ready separately, and the checks below need
        // all of them.
        driver.StepUntil(
            () =>
                entry.IsCompleted
                && AuthManager.Instance.IsServerSessionReady
                && save.CanSave
                && GameManager.Instance.ActivePlayer is not null,
            LongestEntrySeconds,
            () => Step(player.Device, driver),
            $"The start of device {_devices}"
        );
        string now = AuthRuntimeContext.Uid;
        // An account that was never learned may be any, but a known one must stay. The mark is
        // demanded only when a save surely succeeded; if it is there without that, the save came
        // through just before the cut, and that is right too.
        _wrong.Expect(
            (player.Uid ?? now) == now
                && line.Guests.Count == 1
                && save.LocalOwnerUid == now
                && (save.Local.campBonfireInteractCompleted || !player.HasPlayed),
            $"device {_devices}: {player.Uid} was here, {now} is; {line.Guests.Count} guests, the save is of "
                + $"\"{save.LocalOwnerUid}\" and {(save.Local.campBonfireInteractCompleted ? "his" : "empty")}"
        );
        // From now on the account is known, so the second start is held to it.
        player.Uid = now;
        driver.FinishSaving();
    }

    sealed class NewPlayer(Device device)
    {
        public Device Device => device;

        /// <summary>The account; null until the game has learned it.</summary>
        public string? Uid { get; set; }

        /// <summary>Whether his first progress has reached the disk.</summary>
        public bool HasPlayed { get; set; }
    }

    /// <summary>Notes which guests sign in while the device has power.</summary>
    sealed class Witness(HttpMessageHandler server, ForgetfulFiles files) : DelegatingHandler(server)
    {
        /// <summary>
        /// Reads the request in the same form in which it is sent.
        /// </summary>
        static readonly WireJson _json = new();

        /// <summary>The secrets by which the server knows its guests.</summary>
        public ConcurrentDictionary<string, bool> Guests { get; } = new();

        /// <summary>
        /// The secret is the key, so a guest who asks again with the same secret counts once, while
        /// a second secret makes the count 2 and fails the check. It is noted before the request
        /// goes on, so a lost answer doesn't hide it.
        /// </summary>
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
        {
            // Requests that a game still sends after its power has failed are left out, because a
            // real device couldn't have sent them.
            if (
                files.CallsLeft > 0
                && request.RequestUri is { AbsolutePath: "/identitySignInGuest" }
                && request.Content is { } asked
            )
                Guests[_json.Read<IdentitySignInRequest>(await asked.ReadAsStringAsync(ct)).secret] = true;
            return await base.SendAsync(request, ct);
        }
    }
}
