/*
 * Feeds made-up results to the panel and made-up news to the popups, so that their layout can be
 * judged without playing a run. Created ties each key to a method that builds its data at the
 * press. Most numbers depend on _isLarge, so switching it affects what is shown next and not a
 * panel that is already open. Board and Blessing supply the sample blessings that the results
 * share.
 */
using Engine;

/// <summary>
/// Each key shows one way in which a run can end, or another message to the player. 0 switches to the largest numbers
/// that can occur, and back.
/// </summary>
public sealed class ResultGallery : Tryout
{
    public required ResultPanel panel;
    public required TagColorMapping colors;
    public required Camera camera;
    public required RoomLook look;
    public required SceneObject speaker;
    public required Player hero;
    public required StatusDisplayUI numbers;

    /// <summary>
    /// The order counts, since a defeat shows only the first four.
    /// </summary>
    readonly ItemIDType[] _won =
    [
        ItemIDType.GoldCoin,
        ItemIDType.StarGem,
        ItemIDType.CrystalStone,
        ItemIDType.HealthPotion,
        ItemIDType.GoldenKey,
        ItemIDType.EquipmentTicketNormal,
    ];

    bool _isLarge;

    protected override void Created()
    {
        On("results-victory", Key.Digit1, () => ShowRun(isVictory: true));
        On("results-defeat", Key.Digit2, () => ShowRun(isVictory: false));
        On("results-raid", Key.Digit3, ShowRaid);
        On("results-moon", Key.Digit4, ShowMoon);
        On("results-speak", Key.Digit5, () =>
            WorldSpaceCanvasRoot.Instance.ShowSpeechBubble(speaker, "results.speech")
        );
        On("results-stronger", Key.Digit6, () => Strengthen(_isLarge ? 1_000_000 : 35));
        On("results-news", Key.Digit7, ShowNews);
        // Any language other than Korean switches to Korean, so from there it goes back and forth
        // with English.
        On("results-language", Key.L, () =>
            Game.Of<Texts>().Language = Game.Of<Texts>().Language == "ko" ? "en" : "ko"
        );
        On("results-large", Key.Digit0, () => _isLarge = !_isLarge);
        look.Lay(7, 9);
        camera.Object.LocalPosition = new(3, 4.25f);
    }

    /// <summary>
    /// The hero's attributes are set up before the display that reads them is attached to him.
    /// </summary>
    protected override void Started()
    {
        hero.AttributeSystem.Initialize(hero);
        numbers.Initialize(hero);
    }

    /// <summary>
    /// Each press adds another pair of modifiers on top of the earlier ones, so the values keep
    /// climbing. The recalculation makes the change count at once.
    /// </summary>
    void Strengthen(float attack)
    {
        hero.AttributeSystem.AddModifier(StatType.Attack, new(attack, ModifierType.Const, this, StatModifierLayer.Run));
        hero.AttributeSystem.AddModifier(
            StatType.CriticalRate,
            new(2.5f, ModifierType.Const, this, StatModifierLayer.Run)
        );
        hero.AttributeSystem.ForceRecalculate();
    }

    static void ShowNews()
    {
        PopupCanvasManager.Instance.ShowBlessingUnlockedBanner(
            Game.Of<PictureBook>()["icons/flame"],
            "playground.blessing",
            2
        );
        PopupCanvasManager.Instance.ShowKarmaInfoMessage(2);
        PopupCanvasManager.Instance.ShowSystemMessage("playground.message", 1.5f);
    }

    /// <summary>
    /// The panel is handed its own hiding as the closing action, as no run waits behind it to go
    /// on.
    /// </summary>
    void Show(ShownResult result) => panel.Show(result, () => panel.Hide());

    /// <summary>
    /// Victory lists six rewards with amounts from 25 to 150, and defeat four from 25 to 100. In
    /// the large setting each amount is int.MaxValue.
    /// </summary>
    void ShowRun(bool isVictory) =>
        Show(
            new RunResult(
                isVictory,
                [
                    .. _won.Take(isVictory ? _won.Length : 4)
                        .Select((item, i) => new RewardPopup.RewardItemData(item, Size((i + 1) * 25))),
                ]
            )
            {
                Hero = null,
                Board = Board(),
                Tally = _isLarge
                    ? new(
                        Floor: 999,
                        Floors: 999,
                        PlaySeconds: int.MaxValue,
                        Kills: int.MaxValue,
                        Gold: int.MaxValue,
                        Karma: int.MaxValue
                    )
                    : new(Floor: 17, Floors: 30, PlaySeconds: 1124, Kills: 187, Gold: 3480, Karma: 42),
            }
        );

    /// <summary>
    /// The usual numbers agree with each other: 1,284,300 damage and 42,000 for time make
    /// 1,326,300. The large ones are each at the limit of a long and don't add up; they only test
    /// the width.
    /// </summary>
    void ShowRaid() =>
        Show(
            new RaidResult(
                _isLarge
                    ? new()
                    {
                        damage = long.MaxValue,
                        timeBonus = long.MaxValue,
                        finalScore = long.MaxValue,
                        isNewRecord = true,
                    }
                    : new()
                    {
                        damage = 1_284_300,
                        timeBonus = 42_000,
                        finalScore = 1_326_300,
                        isNewRecord = true,
                    },
                Coins: 31
            )
            {
                // The 31 coins of this raid stay below the most ever held, 40, so the two can be
                // told apart on the panel.
                BossLoss = 76,
                MostCoins = 40,
                Board = Board(),
            }
        );

    void ShowMoon() =>
        Show(
            new SongResult(Score: Size(184_200), Perfect: Size(212), Good: Size(31), Miss: Size(4))
            {
                Reward = (Blessing(3).BaseData, Size(300)),
            }
        );

    /// <summary>
    /// Read at each call, so the setting at the moment of the key press decides.
    /// </summary>
    int Size(int usual) => _isLarge ? int.MaxValue : usual;

    /// <summary>
    /// Builds a square board of 3 by 3, or 4 by 4 in the large setting, with a few gaps and one
    /// cursed cell.
    /// </summary>
    TransitionCanvasManager.ResultBoardSnapshot Board()
    {
        int size = _isLarge ? 4 : 3;
        var board = new BlessInstance?[size, size];
        // The index runs along the first dimension, then the second: on the small board 5 lands at
        // [2, 1]. Each fifth index from 3 stays empty, so 3 and 8 are gaps there, and 13 too on
        // the large one.
        for (int i = 0; i < size * size; i++)
            if (i % 5 != 3)
                board[i % size, i / size] = Blessing(i);
        var cursed = new bool[size * size];
        // Index 3 exists in both sizes, and it is one that the loop above leaves without a
        // blessing.
        cursed[3] = true;
        return new(board, size, cursed, colors, null);
    }

    static BlessInstance Blessing(int number)
    {
        // The number wraps around the blessings in the content, so any index from 0 works as long
        // as there is at least one.
        Bless[] all = [.. Game.Of<Content>().All<Bless>()];
        return new(all[number % all.Length], 1);
    }
}
