/*
 * Checks that a save survives new, damaged, unreadable and newer files, and that the player is
 * told when one was lost. SavedGame wraps a game with its own disk: Load reads the file, SaveGame
 * asks for a write, and Finish completes it and tells whether it succeeded. Tests that need a
 * second start hand the first game's disk to another SavedGame. Damage makes the broken files for
 * two tests, which differ only in whether an earlier whole save is on the disk.
 */
using System.Text;
using System.Text.Json;
using Engine;
using Xunit;

public sealed class LoadingTests
{
    /// <summary>
    /// No file at all, and a file with null parts and unknown names, must give the same new save.
    /// Neither is worth a warning.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData("""{"server":null,"activeRun":{"player":null},"unknown":[{}]}""")]
    public void A_first_start_begins_with_a_new_save(string? file)
    {
        using SavedGame game = new SavedGame(file: file).Load();
        ServerAuthorityData server = game.Save.Server;
        ActiveRunData run = game.Save.ActiveRun;
        Assert.Equal((50, 3, 3, 0), (server.satiety, server.goldenKey, server.dimensionKey, server.rootKey));
        // There is one entry for each hero, in the order of the type's numbers from 0 to 12; only
        // two of them are unlocked.
        Assert.Equal(Enumerable.Range(0, 13), server.characterProgress.Select(hero => (int)hero.type));
        Assert.Equal(
            [PlayerType.Warrior, PlayerType.Mage],
            server.characterProgress.Where(hero => hero.isUnlocked).Select(hero => hero.type)
        );
        Assert.Equal(
            (StageType.Prison, "PlayerTypeWarrior", 3, 10),
            (run.progress.currentStage, run.player.playerId, run.inventory.keys, run.inventory.pickaxes)
        );
        Assert.True(game.Save is { IsInitialized: true, IsAutoCommitSuppressed: false });
        Assert.Equal((0, 0), (game.Log.Errors.Count, game.Log.Warnings.Count));
    }

    /// <summary>
    /// The amounts of a new save are held in two places, in NewSave and in the economy rules. This
    /// keeps them equal, so a change to one needs the same change to the other.
    /// </summary>
    [Fact]
    public void A_new_save_shows_what_the_server_will_give()
    {
        using GameDriver driver = GameDriver.Start();
        Economy economy = UserCurrencyManager.Rules;
        ServerAuthorityData server = NewSave.Create().server;
        Assert.Equal(
            (economy.stamina.atFirst, economy.newAccount["goldenKey"], economy.newAccount["dimensionKey"]),
            (server.satiety, server.goldenKey, server.dimensionKey)
        );
    }

    /// <summary>
    /// Loading fills an object that already has its 13 heroes. If the lists were joined, there
    /// would be 26 after the second start.
    /// </summary>
    [Fact]
    public void Lists_of_the_file_replace_those_of_a_new_save()
    {
        using SavedGame game = new SavedGame().Load();
        game.Save.SaveGame();
        using SavedGame next = new SavedGame(game.Await(OnceWritten(game))).Load();
        Assert.Equal(13, next.Save.Server.characterProgress.Count);
    }

    [Theory]
    [InlineData("empty")]
    [InlineData("cut off")]
    [InlineData("binary")]
    [InlineData("huge")]
    [InlineData("something else")]
    [InlineData("nothing")]
    public void A_damaged_file_is_kept_and_the_last_whole_save_goes_on(string damage)
    {
        using SavedGame game = new SavedGame().Load();
        // The save is written twice so that the earlier one, to which the game falls back, also
        // holds the 7.
        game.Save.Server.starGem = 7;
        game.Save.SaveGame();
        game.Finish();
        game.Save.SaveGame();
        game.Finish();
        byte[] damaged = Damage(game.Disk.Read("gameSave.json"), damage);
        game.Disk.Write("gameSave.json", damaged);

        using SavedGame next = new SavedGame(game.Disk).Load();
        // Saving again before the check shows that the damaged bytes stay untouched in their own
        // file even after a new save is written.
        next.Save.SaveGame();
        next.Finish();
        Assert.Equal((7, true), (next.Save.Server.starGem, next.Log.Errors.Count > 0));
        Assert.True(damaged.AsSpan().SequenceEqual(next.Disk.Read("gameSave.json.broken-1")));
    }

    [Theory]
    [InlineData("empty")]
    [InlineData("cut off")]
    [InlineData("binary")]
    [InlineData("huge")]
    [InlineData("something else")]
    [InlineData("nothing")]
    public void With_only_a_damaged_file_the_game_begins_anew(string damage)
    {
        using SavedGame game = new SavedGame().Load();
        game.Save.Server.starGem = 7;
        game.Save.SaveGame();
        game.Finish();
        // A fresh disk holds the damaged file alone, without the earlier save, so the game can
        // only start with the values of a new one.
        var disk = new ForgetfulFiles();
        disk.Write("gameSave.json", Damage(game.Disk.Read("gameSave.json"), damage));
        using SavedGame lost = new SavedGame(disk).Load();
        Assert.Equal(
            (0, 50, true),
            (lost.Save.Server.starGem, lost.Save.Server.satiety, disk.Has("gameSave.json.broken-1"))
        );
    }

    /// <summary>
    /// A file that cannot be read is not a damaged one. The game then writes nothing, not even when
    /// asked to, and Finish returns false. Once the file is readable the 7 is still there, the
    /// owner is still empty, and no second file was made.
    /// </summary>
    [Fact]
    public void A_save_that_the_disk_refuses_waits_for_its_player()
    {
        var disk = new ForgetfulFiles();
        using (SavedGame game = new SavedGame(disk).Load())
        {
            game.Save.Server.starGem = 7;
            game.Save.SaveGame();
            Assert.True(game.Finish());
        }
        disk.Unreadable = "gameSave.json";
        using (SavedGame refused = new SavedGame(disk).Load())
        {
            refused.Save.StampLocalOwnerUid("somebody", writeToDisk: true);
            Assert.False(refused.Finish());
        }
        disk.Unreadable = null;
        using SavedGame next = new SavedGame(disk).Load();
        Assert.Equal(("", 7, 1), (next.Save.LocalOwnerUid, next.Save.Server.starGem, disk.Names().Count));
    }

    [Fact]
    public void What_a_newer_version_has_saved_outlives_an_older_one()
    {
        using SavedGame game = new SavedGame(
            file: """{"moons":[1,{"name":"달"}],"server":{"starGem":3,"wings":2},"activeRun":{"progress":"""
                + """{"isFlying":true}},"local":{"half":"\ud800"}}"""
        ).Load();
        game.Save.Server.starGem = 4;
        // The save is written together with another run than the one in play.
        game.Save.Checkpoints.SetAside();
        game.Save.SaveGame();
        game.Finish();
        using JsonDocument kept = JsonDocument.Parse(game.Disk.Read("gameSave.json"));
        JsonElement save = kept.RootElement,
            server = save.GetProperty("server");
        Assert.Equal(
            ("달", 4, 2, true),
            (
                save.GetProperty("moons")[1].GetProperty("name").GetString(),
                server.GetProperty("starGem").GetInt32(),
                server.GetProperty("wings").GetInt32(),
                save.GetProperty("activeRun").GetProperty("progress").GetProperty("isFlying").GetBoolean()
            )
        );
    }

    [Fact]
    public void The_player_is_told_of_a_damaged_save_until_it_was_read()
    {
        using GameDriver driver = GameDriver.Start("ground");
        Game.Of<IFiles>().Write("gameSave.json", "{ cut o"u8);
        SceneObject hub = driver.Find<PopupCanvasManager>().Object;
        SystemMessageUI toast = driver.Find<PopupCanvasManager>().systemMessageUI;
        // The message cannot appear while its canvas is off, so it has to wait and not be lost.
        // Once shown it is still there after five seconds, and only the click takes it away.
        hub.IsOn = false;
        SaveLoadDataManager.Instance.InitializeFromLocal();
        Assert.Single(driver.Log.Errors);
        driver.Log.Errors.Clear();
        driver.Run(0.5f);
        Assert.False(toast.IsShowing);
        hub.IsOn = true;
        driver.Run(5);
        Assert.Equal((true, Game.Of<Texts>().Find("save.lost")), (toast.IsShowing, toast.messageText.Value));
        driver.Click(toast);
        driver.Run(0.5f);
        Assert.False(toast.IsShowing);
    }

    /// <summary>
    /// Both listeners are added before Load, which raises the event. The second is told once
    /// although the first throws, and the checkpoint still reaches the disk.
    /// </summary>
    [Fact]
    public void A_listener_that_fails_keeps_nobody_from_playing_and_saving()
    {
        using var game = new SavedGame();
        int told = 0;
        SaveLoadDataManager.OnInitialized += () => throw new InvalidOperationException("no");
        SaveLoadDataManager.OnInitialized += () => told++;
        game.Load();
        game.Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        Assert.Equal((1, true), (told, game.Finish()));
    }

    [Fact]
    public void An_answer_given_before_there_was_a_save_is_kept()
    {
        using var game = new SavedGame(file: """{"local":{}}""");
        // The answer lies in the key-value store before Load. Loading moves it into the save on
        // disk and removes the key, so it is not applied a second time.
        Game.Of<KeyValueStore>().SetText("push_notice_consent_pending_v1", """{"marketingAccepted":true}""");
        game.Load();
        Assert.Equal(
            (true, false),
            (game.OnDisk().local.isNoticeOn, Game.Of<KeyValueStore>().Has("push_notice_consent_pending_v1"))
        );
    }

    /// <summary>
    /// Waits for the write to end before giving out the disk, or the next game might read it too
    /// early.
    /// </summary>
    static async Task<IFiles> OnceWritten(SavedGame game)
    {
        await game.Save.SaveToDisk();
        return game.Disk;
    }

    /// <summary>
    /// The cases "huge", "nothing" and "something else" are well-formed JSON, yet they count as
    /// damaged because they hold no save. For "binary" the product is shifted and then cut to its
    /// low eight bits: place 14 gives 2114, then 264, then 8.
    /// </summary>
    static byte[] Damage(byte[] whole, string how) =>
        how switch
        {
            "empty" => [],
            "cut off" => whole[..(whole.Length / 2)],
            "binary" => [.. Enumerable.Range(0, 5000).Select(at => (byte)(at * 151 >> 3))],
            "huge" => Encoding.UTF8.GetBytes("{\"x\":\"" + new string('x', 50_000_000) + "\"}"),
            "nothing" => "{}"u8.ToArray(),
            _ => "[1, 2]"u8.ToArray(),
        };
}
