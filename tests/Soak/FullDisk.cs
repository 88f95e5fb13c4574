/*
 * Run mounts a small disk in memory, and Play puts the server's data on it. The game then queues
 * payments of one gem each in two spells, one with room on the disk and one after a filler has
 * taken it all, and once the filler is deleted Play waits for the queue to empty. Line stands
 * between game and server and notes the status of each answer. As each payment has a key of its
 * own and takes one gem, the gems missing at the server tell how many it has learned of.
 */
using System.Diagnostics;
using System.Net;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody plays on while the disk of his server is full. Nothing may be decided meanwhile, and afterwards the server
/// must learn of all that he has done, each once.
/// </summary>
static class FullDisk
{
    /// <summary>
    /// Gems has to exceed the number of payments, which is 15 and then 30 for each minute: 45 in a
    /// run of one minute.
    /// </summary>
    const int Gems = 100_000,
        SecondsBetween = 2;

    [Trial(
        "--full-disk",
        "plays while the server's disk is full for some minutes, and looks whether it learns of everything "
            + "afterwards; only for root, who may mount a small one"
    )]
    public static int Run(int minutes = 1, bool postgres = false)
    {
        // Mounting needs the privilege, so the trial gives up before it has touched anything.
        if (!Environment.IsPrivilegedProcess)
            return Trials.Untried;
        string folder = Directory.CreateTempSubdirectory("soak-disk-").FullName;
        Do("mount", "-t", "tmpfs", "-o", postgres ? "size=100m" : "size=4m", "tmpfs", folder);
        // The database is disposed at the end of this block, before the finally part unmounts the
        // disk it lies on. A disk in use can't be unmounted.
        try
        {
            using OwnPostgres? database = postgres ? new(folder) : null;
            return Play(folder, database, minutes);
        }
        finally
        {
            Do("umount", folder);
            // This deletes only an empty folder, which it is once the mount with all its files is
            // gone.
            Directory.Delete(folder);
        }
    }

    static int Play(string folder, OwnPostgres? database, int minutes)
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
        using GameDriver driver = GameDriver.Start("ground", server: line);
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        string uid = AuthRuntimeContext.Uid;
        int changes = 0;
        // These 15 payments come while there is still room, so the server already has data on the
        // disk when it fills up.
        Spend(30);
        string filler = Path.Combine(folder, "filler");
        Fill(filler);
        // Only what is answered while the disk is full may be judged, so earlier answers are
        // dropped here and the rest are copied before the filler goes.
        line.Answers.Clear();
        Spend(minutes * 60);
        HttpStatusCode[] meanwhile = [.. line.Answers.Distinct()];
        // The number at this moment is kept in waiting, while left goes on to shrink. Were nothing
        // waiting, the full disk would have held up nothing, and the trial fails.
        int left = DurableOutboundQueue.SnapshotForUid(uid).Count,
            waiting = left;
        File.Delete(filler);
        double seconds = 0;
        // Ends as soon as the queue is empty, or after 600 seconds with what is left.
        for (; left > 0 && seconds < 600; seconds++)
        {
            driver.Run(1);
            left = DurableOutboundQueue.SnapshotForUid(uid).Count;
        }
        // The server's own balance is asked, not the device's. After 45 payments it must be 45
        // below the start.
        int learned =
            Gems
            - (int)
                driver
                    .Ask(BackendClients.Wallet.GetBalancesAsync)
                    .entries.Single(static entry => entry.currency == "StarGem")
                    .amount;
        driver.Log.Errors.Clear();
        Trials.Tell(
            new
            {
                minutes,
                changes,
                answersMeanwhile = meanwhile.Select(static answer => (int)answer),
                waiting,
                secondsAfterwards = seconds,
                learned,
            }
        );
        // All holds for an empty list too, so a time without a single answer passes that part.
        return
            learned == changes
            && waiting > 0
            && meanwhile.All(static answer => answer is HttpStatusCode.ServiceUnavailable or HttpStatusCode.OK)
            ? 0
            : 1;

        // The counter isn't set back between the two calls, so each payment has a new key. A key
        // used twice could pass for the same payment sent again.
        void Spend(int forSeconds)
        {
            for (int second = 0; second < forSeconds; second += SecondsBetween)
            {
                DurableOutboundQueue.Enqueue(
                    new()
                    {
                        uid = uid,
                        type = QueueItemType.WalletMutateCurrency,
                        idempotencyKey = $"{++changes}",
                        payloadJson = """{"currency":"StarGem","delta":-1,"reason":"soak"}""",
                    }
                );
                driver.Run(SecondsBetween);
            }
        }
    }

    /// <summary>
    /// Writes blocks of 4096 bytes until the disk refuses one. Each is flushed, so the refusal
    /// comes inside the try. The file stays and holds the room until Play deletes it.
    /// </summary>
    static void Fill(string filler)
    {
        using FileStream file = File.Create(filler);
        byte[] some = new byte[4096];
        try
        {
            while (true)
            {
                file.Write(some);
                file.Flush();
            }
        }
        catch (IOException) { }
    }

    /// <summary>
    /// Each argument is handed over by itself and needs no quotes. Any exit code but 0 throws.
    /// </summary>
    static void Do(string program, params string[] arguments)
    {
        using Process process = Process.Start(program, arguments);
        process.WaitForExit();
        if (process.ExitCode != 0)
            throw new InvalidOperationException($"{program} failed.");
    }

    /// <summary>
    /// Notes a status only once the server has answered; a request that throws leaves none. Answers
    /// may come on several threads, hence the lock.
    /// </summary>
    sealed class Line(HttpMessageHandler server) : DelegatingHandler(server)
    {
        public List<HttpStatusCode> Answers { get; } = [];

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
        {
            HttpResponseMessage answer = await base.SendAsync(request, ct);
            lock (Answers)
                Answers.Add(answer.StatusCode);
            return answer;
        }
    }
}
