/*
 * Plays a game against its own server, whose accounts lie on a small tmpfs that gets filled up on
 * purpose. Run mounts the disk and always unmounts it, and Play goes through the phases in order:
 * spend with room left, fill, spend on, free the disk, wait for the queue to empty. Each change
 * takes one gem under its own key, so the final balance shows whether any was lost or counted
 * twice. Line notes the status of each answer on the way.
 */
using System.Diagnostics;
using System.Net;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// A player goes on while the disk of the server is full. Meanwhile the server must refuse everything, and afterwards
/// it must learn of all that he has done, each once.
/// </summary>
sealed class FullDisk(int minutes)
{
    /// <summary>
    /// Must exceed the number of changes, as each takes one gem. Spending makes 15 changes at first
    /// and 30 more for each minute.
    /// </summary>
    const int Gems = 100_000,
        SecondsBetween = 2,
        LongestSecondsToLearn = 600;

    GameDriver _driver;
    /// <summary>
    /// Serves both as the count of changes and as their idempotency keys, so no key comes twice in
    /// a run.
    /// </summary>
    int _changes;

    [Trial(
        "--full-disk",
        "plays while the server's disk is full for some minutes, and checks that it learns of everything "
            + "afterwards; only for root, who may mount a small disk"
    )]
    public static int Run(int minutes = 1, bool postgres = false)
    {
        if (!Environment.IsPrivilegedProcess)
            return Trials.Untried;
        string folder = Directory.CreateTempSubdirectory("soak-disk-").FullName;
        // Stands before the try, so a failed mount isn't followed by an unmount.
        Do("mount", "-t", "tmpfs", "-o", postgres ? "size=100m" : "size=4m", "tmpfs", folder);
        try
        {
            using OwnPostgres? database = postgres ? new(folder) : null;
            // The server and the database are disposed before the finally block, which matters
            // because a disk with open files can't be unmounted.
            return new FullDisk(minutes).Play(folder, database);
        }
        finally
        {
            Do("umount", folder);
            // Deletes only an empty folder, which it is once the disk is unmounted.
            Directory.Delete(folder);
        }
    }

    int Play(string folder, OwnPostgres? database)
    {
        Content content = ServerContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["StarGem"] = Gems;
        using var line = new Line(
            new OwnServer(
                TimeProvider.System,
                content,
                file: Path.Combine(folder, "accounts.db"),
                database: database?.Connection
            )
        );
        using GameDriver driver = _driver = GameDriver.Start("ground", server: line);
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        Spend(seconds: 30);
        string filler = Path.Combine(folder, "filler");
        Fill(filler);
        // Drops the answers from before the disk was full, so that only later ones are judged.
        line.Answers.Clear();
        Spend(minutes * 60);
        HttpStatusCode[] meanwhile = [.. line.Answers.Distinct()];
        // Taken before the filler goes. If nothing waits here, the full disk held nothing up, and
        // the trial fails.
        int waiting = Waiting;
        File.Delete(filler);
        int seconds = 0;
        for (; Waiting > 0 && seconds < LongestSecondsToLearn; seconds++)
            driver.Run(1);
        // With one minute there are 45 changes, so a balance of 99,955 gives 45. A lost change
        // makes it less, a doubled one more.
        int learned = Gems - driver.Balance("StarGem");
        // The server logs an error for everything that its full disk refuses.
        driver.Log.Errors.Clear();
        Trials.Tell(
            new
            {
                minutes,
                changes = _changes,
                answersMeanwhile = meanwhile.Select(static answer => (int)answer),
                waiting,
                secondsAfterwards = seconds,
                learned,
            }
        );
        bool isRefused = meanwhile.All(static answer =>
            answer is HttpStatusCode.ServiceUnavailable or HttpStatusCode.OK
        );
        return learned == _changes && waiting > 0 && isRefused ? 0 : 1;
    }

    static int Waiting => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count;

    void Spend(int seconds)
    {
        for (int second = 0; second < seconds; second += SecondsBetween)
        {
            DurableOutboundQueue.Enqueue(
                new()
                {
                    uid = AuthRuntimeContext.Uid,
                    type = QueueItemType.WalletMutateCurrency,
                    idempotencyKey = $"{++_changes}",
                    payloadJson = """{"currency":"StarGem","delta":-1,"reason":"soak"}""",
                }
            );
            // Gives the game time to send what is queued.
            _driver.Run(SecondsBetween);
        }
    }

    static void Fill(string filler)
    {
        using FileStream file = File.Create(filler);
        byte[] some = new byte[4096];
        try
        {
            // Ends only by the exception that a full disk raises.
            while (true)
            {
                file.Write(some);
                file.Flush();
            }
        }
        catch (IOException) { } // Now it is full.
    }

    static void Do(string program, params string[] arguments)
    {
        using Process process = Process.Start(program, arguments);
        process.WaitForExit();
        if (process.ExitCode != 0)
            throw new InvalidOperationException($"{program} failed.");
    }

    sealed class Line(HttpMessageHandler server) : DelegatingHandler(server)
    {
        public List<HttpStatusCode> Answers { get; } = [];

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
        {
            HttpResponseMessage answer = await base.SendAsync(request, ct);
            // Answers may arrive on several threads at once.
            lock (Answers)
                Answers.Add(answer.StatusCode);
            return answer;
        }
    }
}
