using System.Globalization;
using Engine;

/// <summary>
/// The look and the texts of an event that the server runs. The fallback strings are shown where a text is missing.
/// </summary>
[Folder("events")]
public sealed partial class GenericEventResources : ContentRecord, IChecked
{
    public string resourceId = "";

    /// <summary>What players gather in the event.</summary>
    public Item? currencyItem;
    public string currencyNameFallback = "";
    public Picture? campIcon;

    /// <summary>The event's name on its door in the camp, where there is room for one word.</summary>
    public TextRecord? campTitle;
    public TextRecord? title;
    public string titleFallback = "";
    public required TextRecord? description;
    public string descriptionFallback = "‘{0}’을 모아 유용한 아이템을 획득하세요!";
    public required TextRecord? dropDescription;
    public string dropDescriptionFallback =
        "노멀 및 챌린지 모드에서 일반 몬스터를 처치하면 ‘{0}’을 획득할 수 있습니다.";
    public TextRecord? minigameDescription;

    /// <summary>The only period that the text fits; empty for all.</summary>
    public string minigameDescriptionPeriod = "";
    public TextRecord? minigameBonusDescription;
    public string minigameDescriptionFallback = "";

    /// <summary>The scene behind the event's page.</summary>
    public Template? popupScene;
    public Picture? popupBackground,
        banner,
        modeButtonIcon,
        exchangeButtonIcon;
    public List<GenericEventImageStyle> popupImages = [];
    public List<GenericEventTextStyle> popupTexts = [];

    /// <summary>Whether runs of a mode are paid, and of which one. The file that the server reads says so.</summary>
    public bool hasParticipationMode => Rounds is { runADay: > 0 };
    public GameModeType participationMode => Rounds?.runMode ?? default;

    /// <summary>
    /// Whether it has a name and a currency. The two currencies of older events have rules of their own.
    /// </summary>
    public bool IsReady =>
        !string.IsNullOrWhiteSpace(resourceId)
        && currencyItem
            is { itemID: > 0 and not ((int)ItemIDType.EventCoin or (int)ItemIDType.BorderBlockadeSeason1Coin) };

    /// <inheritdoc cref="ServerEvent.dropModes"/>
    public IReadOnlyList<GameModeType> DropModes => Rounds?.dropModes ?? [];

    ServerEvent? Rounds =>
        field ??= Game.Of<Content>().All<ServerEvent>().FirstOrDefault(one => one.resourceId == resourceId);

    public void Check(ContentCheck check)
    {
        if (IsReady && currencyItem is CurrencyItem)
            check.Mistake(
                $"{currencyItem.Name} would count twice, by its event and by its kind: leave the kind out",
                nameof(currencyItem)
            );
    }

    public bool Matches(string? id, string? currencyItemId) =>
        IsReady && resourceId == id && IsNumberOf(currencyItem, currencyItemId);

    /// <summary>Events name items by their numbers.</summary>
    public static bool IsNumberOf(Item? item, string? number) =>
        int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out int id) && item?.itemID == id;

    public bool MatchesParticipationMode(GameModeType mode) => hasParticipationMode && participationMode == mode;
}

/// <summary>Changes a picture of the event's popup.</summary>
public sealed class GenericEventImageStyle
{
    public required string path;
    public bool visible = true;
    public bool useCurrencyIcon;
    public Picture? sprite;
    public Color color = Color.White;
}

/// <summary>Changes a text of the event's popup.</summary>
public sealed class GenericEventTextStyle
{
    public required string path;
    public bool overrideText;
    public TextRecord? localizedText;
    public string text = "";
    public bool overrideColor;
    public Color color = Color.White;
}
