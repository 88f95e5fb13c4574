/*
 * Puts a signed-in player into the camp with his welcome gifts and offers the steps that tests of
 * the hero screen share. The constructor signs in, waits for play and takes the gifts. A test then
 * calls Open, and after it Choose, Press or WinArcher, which click and run the game on so that the
 * screen has settled when they return.
 */
using Engine;

/// <summary>A player at the camp fire who has got fragments of heroes by letter.</summary>
sealed class CampHeroes : IDisposable
{
    static readonly Gift[] _gifts =
    [
        new() { item = ItemIDType.FragmentLuen, count = 160 },
        new() { item = ItemIDType.FragmentBrogan, count = 10 },
        new() { item = ItemIDType.FragmentKaen, count = 49 },
        new() { item = ItemIDType.SkinTicket, count = 10 },
    ];

    /// <summary>
    /// With isFirst false the welcome gifts are left alone. A server of the test's own replaces the
    /// one with the fragments.
    /// </summary>
    public CampHeroes(IFiles? files = null, HttpMessageHandler? server = null, bool isFirst = true)
    {
        Driver = GameDriver.Start("1.Game", files: files, server: server ?? Server(), language: "en");
        Driver.SignIn();
        Driver.WaitForPlay();
        if (isFirst)
            WelcomeGifts.Take(Driver);
    }

    public GameDriver Driver { get; }
    public static GameManager Play => GameManager.Instance;
    public static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    public static CharacterSelectPopupUI Popup => Popups.Get<CharacterSelectPopupUI>();
    public static CharacterSelectUIController Screen => Popup.controller;

    public static OwnServer Server() => WelcomeGifts.Server([.. _gifts]);

    public CampHeroes Open()
    {
        PopupCanvasManager.Instance.OpenCharacterSelectPopup();
        Driver.Run(0.6f);
        return this;
    }

    public void Choose(PlayerType hero)
    {
        // The cards are chosen from the list, so an open page about a hero is left first.
        if (Screen.views.View == HeroView.About)
            Press(Screen.views.backButton);
        Driver.Click(CardOf(hero));
        Driver.Run(0.5f);
    }

    public void Press(Component button, float seconds = 0.6f)
    {
        Driver.Click(button);
        Driver.Run(seconds);
    }

    /// <summary>Wins the Archer and lights so many lamps.</summary>
    public void WinArcher(int level)
    {
        Choose(PlayerType.Archer);
        Press(Screen.training.unlockButton);
        // The new hero's popup lies over the screen and must go before the next press.
        Close(Popups.Get<GetHeroPopupUI>());
        Press(Screen.views.infoButton);
        for (int lamp = 0; lamp < level; lamp++)
        {
            Press(Screen.training.breakthroughButton);
            // The result would take the press meant for the next lamp.
            Screen.training.ascendResultUI.Close();
            Driver.Run(0.1f);
        }
    }

    public void Close(PopupUI popup)
    {
        if (popup.IsOpen)
            popup.Close();
        Driver.Run(0.5f);
    }

    /// <summary>
    /// Throws if the hero has no card or more than one.
    /// </summary>
    public static CharacterSelectSlot CardOf(PlayerType hero) => Screen.Slots.Single(slot => slot.playerType == hero);

    public void Dispose() => Driver.Dispose();
}
