/*
 * Makes new devices, cuts their power one to three times while the guest account is made, and then
 * starts each twice more to see who is there. During the cut lives Run notes the first account it
 * saw and whether a save was finished. The two later starts must show that account and that save.
 * Witness sits before the server and gathers the secrets with which a device asked for a guest, so
 * a second account is noticed even if the device has forgotten it.
 */
using System.Collections.Concurrent;
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Boot;

/// <summary>
/// Somebody plays for the first time, and the power goes at random moments while his account is made, up to three times
/// in a row and on lines of every kind. In the end this device must have one guest, always the same, and the save must
/// be his.
/// </summary>
static class SignInKills
{
    [Trial(
        "--sign-in-kills",
        "cuts the power while a new player gets his account, and looks whether he is still one and the same"
    )]
    public static int Run(int kills = 5)
    {
        // Upper bounds that are themselves not reached: a life gets 1 to 89 file calls and less
        // than four seconds of steps, and ends with whichever runs out first.
        const int MostCalls = 90,
            MostSteps = 4 * Clock.StepsPerSecond;
        // The seed is fixed, so the same number of kills brings the same throws.
        var (chance, wall, wrong) = (new Random(7), new WallClock(), new Findings());
        using var server = new OwnServer(wall);
        (int devices, int unfinished, int played, int left) = (0, 0, 0, kills);
        // The kills are shared out among devices. With 5 kills and throws of 3 and 2 there are two
        // devices; a throw greater than what is left is cut short by the inner loop.
        while (left > 0)
        {
            devices++;
            // Files, witness and device are made once per device and kept through its lives and
            // both later starts, so what was written before a cut can be found after it.
            var files = new ForgetfulFiles();
            (string? uid, bool isPlayed) = (null, false);
            var line = new Witness(server, files);
            var device = new Device(chance, wall, line) { Files = files };
            for (int inARow = chance.Next(1, 4); inARow > 0 && left > 0; inARow--, left--)
            {
                int steps = chance.Next(1, MostSteps);
                device.Live(StartScene.Choose(files), devices, driver =>
                {
                    files.CallsLeft = chance.Next(1, MostCalls);
                    (driver.Server.LostAnswers, driver.Server.IsDouble, driver.Server.IsCut) = (
                        chance.Next(3),
                        chance.Next(3) == 0,
                        chance.Next(5) == 0
                    );
                    SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                    // The bonfire is the mark by which the save is known later. It is set once in
                    // a life, as soon as saving is possible.
                    Task<bool>? saved = null;
                    SignIn(driver).Watch("signing in");
                    for (; steps > 0 && files.CallsLeft > 0; steps--)
                    {
                        Step(device, driver);
                        // The power may have gone in this very step.
                        if (files.CallsLeft <= 0)
                            break;
                        // Keeps the first account seen, also over later lives, so a guest who was
                        // replaced after a cut doesn't take its place unnoticed.
                        uid ??= AuthManager.Instance is { IsServerSessionReady: true }
                            ? AuthRuntimeContext.Instance.FirebaseUid
                            : null;
                        if (saved is null && save.CanSave)
                        {
                            save.MarkCampBonfireInteractCompleted();
                            saved = save.SaveToDisk();
                        }
                        // Counts when the save reported success while there was power. A save that
                        // was cut off promises nothing, and its mark may be missing later.
                        isPlayed |= saved is { IsCompletedSuccessfully: true, Result: true };
                    }
                    if (!AuthManager.Instance.IsServerSessionReady)
                        unfinished++;
                    // The power also goes when the steps ran out first, so nothing that happens
                    // while the game closes can still be kept.
                    files.CallsLeft = 0;
                });
            }
            if (isPlayed)
                played++;
            // Two starts, because the first may have to finish what was cut off and sets uid, by
            // which the second is then judged.
            for (int start = 0; start < 2; start++)
                device.Play(StartScene.Choose(files), devices, driver =>
                {
                    Task entry = SignIn(driver);
                    SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                    // Waits until he is signed in, can save and stands in the game, for 120
                    // seconds at most. Running out of patience isn't reported here: the check
                    // below sees what is missing.
                    for (
                        int patience = 120 * Clock.StepsPerSecond;
                        patience > 0
                            && !(
                                entry.IsCompleted
                                && AuthManager.Instance is { IsServerSessionReady: true }
                                && save.CanSave
                                && GameManager.Instance is { ActivePlayer: not null }
                            );
                        patience--
                    )
                        Step(device, driver);
                    string? now = AuthRuntimeContext.Instance.FirebaseUid;
                    int guests = line.Guests.Count;
                    // If no life got as far as an account, uid is null and whoever is there now is
                    // right. Asking again with the same secret leaves one guest, a new secret
                    // makes two. The bonfire is demanded when a save was finished before.
                    if (
                        entry.IsCompletedSuccessfully
                        && now is not null
                        && (uid ?? now) == now
                        && guests == 1
                        && save.LocalOwnerUid == now
                        && (!isPlayed || save.Local.campBonfireInteractCompleted)
                    )
                        uid = now;
                    else
                        wrong.Add(
                            $"device {devices}: {uid} was here, {now} is; {guests} guests, the save is of "
                                + $"\"{save.LocalOwnerUid}\" and "
                                + $"{(save.Local.campBonfireInteractCompleted ? "his" : "empty")}"
                        );
                    // The save is written out before this start ends, so that the next one finds
                    // it.
                    driver.FinishSaving();
                });
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    kills,
                    devices,
                    unfinished,
                    played,
                    wrong = wrong.Count,
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;

        // The title does it by itself.
        static Task SignIn(GameDriver driver) =>
            driver.Game.Scenes.ActiveName == GameSceneBootstrapper.Scene
                ? GuestEntry.SignInAsync()
                : Task.CompletedTask;

        static void Step(Device device, GameDriver driver)
        {
            // Tried in each step, since the terms can come up at a moment that isn't known
            // beforehand and hold up a new player until he agrees.
            driver.Game.Scenes.Find<TitleTermsPopupController>()?.agreeAllAndStartButton.Press();
            device.Step();
        }
    }

    /// <summary>Whom the server was told of. Without power nobody tells it anything.</summary>
    sealed class Witness(HttpMessageHandler server, ForgetfulFiles files) : DelegatingHandler(server)
    {
        static readonly WireJson _json = new();

        /// <summary>By the secrets of their devices.</summary>
        public ConcurrentDictionary<string, bool> Guests { get; } = new();

        /// <summary>
        /// Noted before the request goes on, so a guest counts even when the answer gets lost.
        /// Reading the body as a string buffers it, and it can still be sent afterwards.
        /// </summary>
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
        {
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
