using System.Text.Json;
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody draws ten pieces again and again over a bad line, and the power goes at random moments between his press and the picture.
/// In the end he must have seen all that he has paid for, and paid for all that he has.
/// </summary>
static class DrawKills
{
    const int Stones = 1_000_000, LongestLifeSeconds = 30;

    [Trial("--draw-kills", "cuts the power while somebody draws equipment over a bad line, and looks whether each draw was paid once and seen")]
    public static int Run(int kills = 250, int seed = 1)
    {
        Content content = ServerContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["CrystalStone"] = Stones;
        var (chance, wall, files) = (new Random(seed), new RestedClock(), new ForgetfulFiles());
        using var server = new OwnServer(wall, content);
        (int pressed, int cut, int repeated, int wrong) = (0, 0, 0, 0);
        List<string> seen = [];
        for (int life = 0; life <= kills; life++)
        {
            GameDriver driver = GameDriver.Start("dim", seed: life + 1, files: files, server: new LastingServer(server), wallClock: wall);
            try
            {
                driver.SignIn();
                driver.Find<SaveLoadDataManager>().InitializeFromLocal();
                if (life == kills)
                {
                    // The last draw may still wait to be seen.
                    See(driver.Ask(_ => driver.Find<GachaManager>().RequestAllGacha(10)));
                    driver.Run(1);
                    Compare(driver);
                    break;
                }
                Trouble(driver.Server, chance);
                files.CallsLeft = chance.Next(1, 30);
                for (int steps = LongestLifeSeconds * Clock.StepsPerSecond; steps > 0 && files.CallsLeft > 0;)
                {
                    pressed++;
                    Task<List<EquipmentItem>?> drawn = driver.Find<GachaManager>().RequestAllGacha(10);
                    while (!drawn.IsCompleted && files.CallsLeft > 0 && --steps > 0) Step();
                    // Each step ends with a picture, unless the power went before it.
                    if (files.CallsLeft > 0 && drawn is { IsCompletedSuccessfully: true, Result: { } pieces }) See(pieces);
                    for (int rest = chance.Next(4); rest > 0 && files.CallsLeft > 0; rest--) Step();
                }
                if (files.CallsLeft <= 0) cut++;
            }
            catch (IOException) { cut++; }
            finally
            {
                driver.Log.Errors.Clear();
                try { driver.Dispose(); }
                // Of a disk without power.
                catch (InvalidOperationException) when (files.CallsLeft <= 0) { }
                files.Restart(chance);
            }

            void Step()
            {
                driver.Step();
                wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
            }
        }
        Console.WriteLine(JsonSerializer.Serialize(new { kills, cut, pressed, seen = seen.Count, repeated, wrong }));
        return wrong == 0 && cut >= kills / 2 ? 0 : 1;

        void See(List<EquipmentItem>? pieces)
        {
            if (pieces is null) return;
            string ten = string.Join(' ', pieces.Select(static piece => piece.itemID));
            // The power went right after the picture: he sees it once more, and pays nothing for it.
            if (seen.Count > 0 && seen[^1] == ten) repeated++;
            else seen.Add(ten);
        }

        void Compare(GameDriver driver)
        {
            List<int> owned = [.. driver.Ask(BackendClients.Equipment.GetStateAsync).items!.Select(static piece => piece.itemId).Order()]; // Always told.
            List<int> shown = [.. seen.SelectMany(static ten => ten.Split(' ')).Select(int.Parse).Order()];
            int paid = Stones - (int)driver.Ask(BackendClients.Wallet.GetBalancesAsync).entries!.First(static entry => entry.currency == "CrystalStone").amount; // As above.
            Expect(paid == owned.Count, $"{owned.Count} pieces have cost {paid}");
            Expect(owned.SequenceEqual(shown), $"he has {owned.Count} pieces and has seen {shown.Count}");
            Expect(driver.Find<EquipmentManager>().Inventory.Count == owned.Count, $"{driver.Find<EquipmentManager>().Inventory.Count} pieces lie in his bag, and {owned.Count} on the server");
            Expect(driver.Find<SaveLoadDataManager>().Server.crystalStones == Stones - paid, "his purse shows something else");
        }

        void Expect(bool isRight, string problem)
        {
            if (isRight) return;
            wrong++;
            Console.Error.WriteLine(problem);
        }
    }

    static void Trouble(SteppedLine line, Random chance) =>
        (line.Troubled, line.IsDouble, line.DelaySeconds, line.LostAnswers, line.LostRequests) = (["gachaRoll"], chance.Next(3) == 0, chance.Next(3) * 0.3, chance.Next(2), chance.Next(6) == 0 ? 1 : 0);
}
