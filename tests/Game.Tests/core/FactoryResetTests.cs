/*
 * Runs the factory reset against a disk object that outlives the game, then starts a second game
 * from the same disk to see what was kept. One test compares a developer with everyone else, the
 * other lets the disk refuse its calls during the reset. Saving has to be finished before the
 * reset, or there would be nothing on the disk to forget or to keep.
 */
using Engine;
using Xunit;

public sealed class FactoryResetTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Only_those_who_build_the_game_can_make_it_forget(bool isDeveloper)
    {
        const string Shown = "camp_content_unlock_chapter2_popup_shown_v1";
        var disk = new ForgetfulFiles();
        using (GameDriver driver = GameDriver.Start("stage", files: disk))
        {
            driver.Run(1);
            driver.Game.Application.IsDeveloper = isDeveloper;
            KeyValueStore settings = Game.Of<KeyValueStore>();
            // The reset must clear the key itself and the one with a suffix, but leave the
            // unrelated one alone.
            foreach (string key in new[] { Shown, Shown + "_somebody", "other" })
                settings.SetInt(key, 1);
            SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
            // The mage differs from the warrior that a forgotten save gives back, so the next
            // start can tell the two outcomes apart.
            save.ApplySelectedPlayerType(PlayerType.Mage);
            driver.FinishSaving();

            GameManager.OnClick_FactoryReset();
            // For a developer the reset takes time and ends by asking for a restart. For others it
            // is refused at once with a single error.
            if (isDeveloper)
                driver.StepUntil(() => driver.Game.Application.RestartScene is not null, 60);
            else
                Assert.Single(driver.Log.Errors);
            driver.Log.Errors.Clear();
            Assert.Equal(
                (isDeveloper, isDeveloper, false),
                (!settings.Has(Shown), !settings.Has(Shown + "_somebody"), !settings.Has("other"))
            );
            driver.Game.Application.Quit();
            driver.Run(0.5f);
        }
        using GameDriver next = GameDriver.Start(files: disk);
        next.Find<SaveLoadDataManager>().InitializeFromLocal();
        Assert.Equal(
            (!isDeveloper, isDeveloper ? PlayerType.Warrior : PlayerType.Mage),
            (
                next.Find<SaveLoadDataManager>().ActiveRun.runInProgress,
                next.Find<SaveLoadDataManager>().GetSavedPlayerType()
            )
        );
    }

    [Fact]
    public void A_disk_that_refuses_leaves_the_run_as_it_was()
    {
        var disk = new ForgetfulFiles();
        using (GameDriver driver = GameDriver.Start("stage", files: disk))
        {
            driver.Run(1);
            driver.Game.Application.IsDeveloper = true;
            driver.Find<SaveLoadDataManager>().ApplySelectedPlayerType(PlayerType.Mage);
            driver.FinishSaving();
            // From here on the disk refuses, until the failed reset has been logged.
            disk.CallsLeft = 0;
            GameManager.OnClick_FactoryReset();
            driver.StepUntil(() => driver.Log.Errors.Exists(error => error.Contains("FactoryReset")), 60);
            disk.CallsLeft = int.MaxValue;
            // The disk works again, so whatever the failed reset might still save gets the time to
            // reach it before the next start reads it.
            driver.Run(6);
            driver.FinishSaving();
            driver.Log.Errors.Clear();
        }
        using GameDriver next = GameDriver.Start(files: disk);
        SaveLoadDataManager save = next.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        Assert.Equal((true, PlayerType.Mage), (save.ActiveRun.runInProgress, save.GetSavedPlayerType()));
    }
}
