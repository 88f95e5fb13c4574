using Server;

/// <summary>
/// What <see cref="ClaimKills"/> hands out: the content of the game with letters, daily gifts and exchanges that never
/// run out.
/// </summary>
static class ClaimContent
{
    public const int Gems = 1_000_000,
        Fragments = 100_000,
        Chocolates = 100_000,
        Seasons = 250;

    /// <summary>What a mail and a daily gift contain. Every fifth mail also has chocolate.</summary>
    public const int GemsOfMail = 10,
        GemsOfDay = 7,
        ChocolatesOfMail = 2,
        MailsForChocolate = 5;

    /// <summary>Prices and goods of the exchange, which is paid with fragments.</summary>
    public const int CrystalPrice = 3,
        CrystalsADay = 100,
        ShardPrice = 2,
        ShardsOfOne = 2;

    /// <summary>What a new account has, and how much stamina a chocolate gives.</summary>
    public const int FirstCrystals = 10,
        FirstStamina = 50,
        StaminaOfChocolate = 10;

    /// <summary>The two things that can be had in the exchange.</summary>
    public const string Crystal = "crystal",
        Shard = "shard";

    /// <summary>The content of the game, with far more mails, gifts and exchanges.</summary>
    public static Content Read(int mails)
    {
        string folder = Directory.CreateTempSubdirectory("soak-content-").FullName;
        CopyContent(folder);
        File.WriteAllText(
            Path.Combine(folder, "mail", "soak.json"),
            $$"""{ {{string.Join(",", Enumerable.Range(0, mails).Select(Letter))}} }"""
        );
        for (int season = 0; season < Seasons; season++)
            File.WriteAllText(
                Path.Combine(folder, "gifts", $"s{season}.json"),
                $$"""{ "days": [{ "item": "StarGem", "count": {{GemsOfDay}} },"""
                    + $$""" { "item": "StarGem", "count": {{GemsOfDay}} }] }"""
            );
        File.WriteAllText(
            Path.Combine(folder, "exchange", "soak.json"),
            $$"""
            { "shopType": "universal_fragment_shop", "paidWith": "UniversalFragment", "offers": [
              { "id": "{{Crystal}}", "price": {{CrystalPrice}},
                "gift": { "item": "CrystalStone" }, "aDay": {{CrystalsADay}} },
              { "id": "{{Shard}}", "price": {{ShardPrice}},
                "gift": { "item": "StoneShard", "count": {{ShardsOfOne}} }, "aDay": 100000 } ] }
            """
        );
        Content content = ServerContent.Read(folder);
        Directory.Delete(folder, recursive: true);
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        economy.newAccount["StarGem"] = Gems;
        economy.newAccount["universalFragment"] = Fragments;
        economy.newAccount["chocolate"] = Chocolates;
        // Stamina doesn't grow back by itself.
        economy.stamina.secondsForOne = int.MaxValue;
        // All letters are kept, because those that were taken are counted at the end.
        economy.lettersKept = int.MaxValue;
        return content;
    }

    /// <summary>
    /// Copies the content without the letters, daily gifts and exchanges, for which the trial writes its own.
    /// </summary>
    static void CopyContent(string folder)
    {
        string own = ContentFolder.Find();
        foreach (string path in Directory.GetFiles(own, "*.json", SearchOption.AllDirectories))
        {
            string copy = Path.Combine(folder, Path.GetRelativePath(own, path));
            Directory.CreateDirectory(Path.GetDirectoryName(copy));
            File.Copy(path, copy);
        }
        foreach (string subject in (string[])["mail", "gifts", "exchange"])
        foreach (string path in Directory.GetFiles(Path.Combine(folder, subject)))
            File.Delete(path);
    }

    static string Letter(int number)
    {
        string chocolate =
            number % MailsForChocolate == 0
                ? $$""", { "item": "TimedChocolate", "count": {{ChocolatesOfMail}} }"""
                : "";
        return $$"""
            "m{{number}}": {
              "texts": [{ "language": "en" }], "gifts": [{ "item": "StarGem", "count": {{GemsOfMail}} }{{chocolate}}]
            }
            """;
    }
}
