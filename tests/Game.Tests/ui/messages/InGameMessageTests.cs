/*
 * Drives the texts that float over scene objects in a started game and reads them back as views.
 * Each test calls the manager behind Messages, lets game time pass with _driver.Run and then
 * checks which views Seen still finds. Seen searches afresh on every use, so a text that has ended
 * is absent from the list. The constructor puts an anchor at (3, 4) below the tree root, which
 * needs the running driver. xUnit builds a new instance for each test, so an anchor moved or
 * destroyed in one doesn't affect another.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class InGameMessageTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly SceneObject _anchor;

    public InGameMessageTests() =>
        _anchor = new SceneObject("Anchor", _driver.Game.Tree.Root) { LocalPosition = new(3, 4) };

    InGameMessageManager Messages => _driver.Find<InGameMessageManager>();

    List<InGameMessageView> Seen => _driver.FindAll<InGameMessageView>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Words_rise_and_go_by_themselves()
    {
        Messages.ShowLocalizedMessage("UI_No_Key", _anchor);
        Messages.ShowLocalizedMessage("no.such.text", _anchor, overrideOffset: 2);
        // An empty text and a missing anchor give no view, so four calls leave two texts. An
        // unknown key is shown as it stands.
        Messages.ShowLocalizedMessage("", _anchor);
        Messages.ShowMessage("x", anchor: null);
        Assert.Equal(["열쇠가 부족합니다", "no.such.text"], Seen.Select(view => view.Value));
        // The usual offset is 1.1 above the anchor (4 + 1.1 = 5.1); overrideOffset replaces it (4
        // + 2 = 6).
        Assert.Equal([new(3, 5.1f), new(3, 6)], Seen.Select(view => view.Object.Position));
        _driver.Run(0.3f);
        _anchor.LocalPosition = new(5, 4);
        _driver.Run(0.4f);
        // After 0.7 s the text has risen by 1.25 (5.1 + 1.25 = 6.35) and has followed the anchor
        // sideways to 5.
        Assert.Equal(new Vector2(5, 6.35f), Seen[0].Object.Position);
        _anchor.Destroy();
        _driver.Run(0.1f);
        // Without its anchor the text falls back to the X at which it was first shown, 3, and
        // keeps its height.
        Assert.Equal(new Vector2(3, 6.35f), Seen[0].Object.Position);
        _driver.Run(1);
        Assert.Empty(Seen);
    }

    [Fact]
    public void Why_something_cant_be_done_can_be_read_longer()
    {
        // The same warning twice at one point must leave a single view.
        for (int i = 0; i < 2; i++)
            Messages.ShowMessage("Wait!", new Vector3(3, 4, 0), InGameMessageManager.Warning);
        // At 1.9 s a warning still stands, while the plain text above is gone by 1.8 s.
        _driver.Run(1.9f);
        Assert.Single(Seen);
        _driver.Run(0.6f);
        Assert.Empty(Seen);
    }

    [Fact]
    public void Why_something_cant_be_done_is_over_once_the_thing_is_gone()
    {
        Messages.ShowMessage("Locked!", _anchor, InGameMessageManager.Warning);
        // A second warning at the same anchor takes the place of the first.
        Messages.ShowMessage("No key!", _anchor, InGameMessageManager.Warning);
        _driver.Run(0.5f);
        Assert.Equal("No key!", Assert.Single(Seen).Value);
        _anchor.Destroy();
        // This makes 1.1 s in all, less than the 1.9 s a warning outlasts otherwise, so the lost
        // anchor is what ends it.
        _driver.Run(0.6f);
        Assert.Empty(Seen);
    }

    [Fact]
    public void Somebody_has_one_label_until_it_is_hidden()
    {
        Messages.ShowPersistentMessage("", _anchor);
        // A lasting label with an empty text is shown as "no_id", not dropped like a passing one.
        Assert.Equal("no_id", Seen.Single().Value);
        Messages.ShowPersistentLocalizedMessage("UI_No_Key", _anchor);
        _driver.Run(3);
        // A label made from a key is translated again when the language changes. The raw text that
        // replaces it must stay untouched by the next change.
        Game.Of<Texts>().Language = "en";
        Assert.Equal("Not enough keys", Assert.Single(Seen).Value);
        Messages.ShowPersistentMessage("Karon", _anchor);
        Game.Of<Texts>().Language = "ko";
        Assert.Equal("Karon", Assert.Single(Seen).Value);

        Messages.HidePersistentMessage(_anchor);
        Messages.HidePersistentMessage(_anchor);
        // Hiding twice does no harm, and the label is still there right afterwards because it
        // takes a moment to go.
        Assert.Single(Seen);
        _driver.Run(0.5f);
        Assert.Empty(Seen);

        Messages.ShowPersistentMessage("Karon", _anchor);
        _anchor.Destroy();
        _driver.Run(0.1f);
        Assert.Empty(Seen);
    }

    [Fact]
    public void A_label_stays_within_the_window_and_behind_no_popup()
    {
        Messages.ShowPersistentMessage("Karon", _anchor);
        _driver.Run(1);
        var drawn = new SpriteList();
        // The view is centred 8 above the anchor, which pushes the label toward the edge; each
        // letter must still be drawn inside.
        var lower = new View(_anchor.Position + new Vector2(0, 8), 100) { Reach = new(900, 500) };
        Seen.Single().Draw(drawn, lower);
        Assert.NotEqual(0, drawn.Sprites.Length);
        foreach (SpriteRecord letter in drawn.Sprites)
            Assert.InRange(letter.Y, 0, CanvasFit.Height / 2 + lower.Reach.Y);
        // Without this the letters of the first drawing would be counted again in the check below.
        drawn.Clear();
        Popups.Open<SettingsPopupUI>();
        Seen.Single().Draw(drawn, lower);
        Assert.Equal(0, drawn.Sprites.Length);
    }

    [Fact]
    public void A_place_speaks_to_whoever_enters_it()
    {
        // The place stays off until its shape and trigger are complete, so nothing can enter it
        // half built.
        var place = new SceneObject("Place", _driver.Game.Tree.Root) { IsOn = false, LocalPosition = new(50, 50) };
        place.Add(new BoxShape());
        InGameMessageTrigger trigger = place.Add(
            new InGameMessageTrigger { localizationKey = "UI_No_Key", showOnce = true }
        );
        place.IsOn = true;
        var guest = new SceneObject("Guest", _driver.Game.Tree.Root) { LocalPosition = new(50, 50) };
        guest.Add(new BoxShape());
        _driver.Run(0.1f);
        Assert.Single(Seen);
        Enter();
        Assert.Single(Seen);
        (trigger.showOnce, trigger.localizationKey) = (false, "");
        // With showOnce off the trigger speaks again, but an empty key yields only a warning in
        // the log and no further text.
        Enter();
        Assert.Single(Seen);
        Assert.Single(_driver.Log.Warnings, line =>
            line.Contains("gameObject='Place' useLocalization=True fallback_present=False", StringComparison.Ordinal)
        );

        void Enter()
        {
            // The step between off and on lets the game notice that the guest is gone, so that
            // switching him on counts as a new entry.
            guest.IsOn = false;
            _driver.Step();
            guest.IsOn = true;
            _driver.Run(0.05f);
        }
    }
}
