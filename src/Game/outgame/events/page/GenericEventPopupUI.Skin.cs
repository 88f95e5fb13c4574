using System.Globalization;
using System.Text;
using Engine;

/// <summary>
/// How an event changes pictures and texts of its page. It names a part by its path below the popup, such as
/// "contentRoot/frame/title". When several parts have the same name, the place follows in brackets, as in "Icon[2]".
/// </summary>
public sealed partial class GenericEventPopupUI
{
    /// <summary>What the page itself has written into its texts, before the event's own wording.</summary>
    readonly Dictionary<Text, string> _written = [];

    List<OwnImage> Images =>
        field ??= [
            .. Below<Image>()
                .Select(image => new OwnImage(PathOf(image.Object), image, OwnPicture(image), image.tint, image.IsOn)),
        ];

    Dictionary<Text, OwnText> Texts =>
        field ??= Below<Text>()
            .ToDictionary(
                static text => text,
                text => new OwnText(PathOf(text.Object), text.text is null ? text.Value : "", text.color)
            );

    /// <summary>
    /// A button gives its icon to its image only when it is first seen, so until then the button is asked.
    /// </summary>
    static Picture? OwnPicture(Image image) =>
        image.Object.GetInParents<ButtonFace>(alsoInactive: true) is { icon: { } icon } face
        && face.content?.Object == image.Object
            ? icon
            : image.picture;

    bool IsCurrencyImage(Image image) =>
        image == currencyIcon || image == goodsIcon || image == loginIcon || image == participationIcon;

    Picture? PrimaryImageOverride(GenericEventResources resources, Image image) =>
        image == background ? resources.popupBackground
        : image == banner ? resources.banner
        : image.Object == modeButton.Object ? resources.modeButtonIcon
        : image.Object == exchangeButton.Object ? resources.exchangeButtonIcon
        : null;

    /// <summary>Forgets the texts of the last event.</summary>
    void ForgetWritten() => _written.Clear();

    /// <summary>A mistyped path changes nothing, and the page looks as if it were right.</summary>
    void ReportUnknownParts(GenericEventResources resources)
    {
        IEnumerable<string> images = resources.popupImages.Select(static style => style.path),
            texts = resources.popupTexts.Select(static style => style.path);
        foreach (
            string path in images
                .Except(Images.Select(static image => image.Path))
                .Concat(texts.Except(Texts.Values.Select(static text => text.Path)))
        )
            Log.Error($"[events] {resources.resourceId} changes {path}, but its page has no such part");
    }

    void SetResourceText(Text text, string value)
    {
        _written[text] = value;
        Style(text);
    }

    void ApplyResourceSkin(GenericEventResources resources)
    {
        foreach ((string path, Image image, Picture? picture, Color tint, bool isOn) in Images)
        {
            bool isCoin = IsCurrencyImage(image);
            image.picture = isCoin ? Coin.itemIcon : PrimaryImageOverride(resources, image) ?? picture;
            image.tint = tint;
            image.IsOn = isCoin || isOn;
            if (resources.popupImages.Find(one => one.path == path) is not { } style)
                continue;
            image.picture = style.useCurrencyIcon ? Coin.itemIcon : style.sprite;
            image.tint = style.color;
            image.IsOn = style.visible;
        }
        foreach (Text text in Texts.Keys)
            Style(text);
    }

    void Style(Text text)
    {
        OwnText own = Texts[text];
        string? value = _written.GetValueOrDefault(text);
        // Only a page that is bound gets here. A text that is never written keeps the words of its file, in any
        // language.
        if (_resources!.popupTexts.Find(one => one.path == own.Path) is not { } style)
        {
            text.color = own.Color;
            if (value is not null && text.Value != value)
                text.Value = value;
            return;
        }
        text.color = style.overrideColor ? style.color : own.Color;
        value ??= own.Words;
        text.Value = style.overrideText
            ? FormatResourceText(TemplateOf(text, style, _resources), value, _resources.GetCurrencyName())
            : value;
    }

    /// <summary>The event's own wording of a text, with blanks for the values.</summary>
    string TemplateOf(Text text, GenericEventTextStyle style, GenericEventResources resources)
    {
        // On a locked button, the reason takes the place of the event's own words.
        if (_lockedBy is { } reason && text.Object.IsIn(modeButton.Object))
            return reason;
        string template = GenericEventResources.Resolve(style.localizedText, style.text);
        // A message always says what went wrong.
        if (text == messageText && !template.Contains("{value}", StringComparison.Ordinal))
            return "{value}";
        if (text == descriptionText || text == dropDetailText)
            return template.Replace("{0}", resources.GetCurrencyName(), StringComparison.Ordinal);
        if (text == minigameDetailText)
            return template.Replace("{0}", $"{_status.MinigameDisplayCap}", StringComparison.Ordinal);
        return template;
    }

    string FormatResourceText(string template, string value, string currencyName)
    {
        if (!template.Contains('{', StringComparison.Ordinal))
            return template;
        TimeSpan left = TimeSpan.FromMilliseconds(
            _status.endsAtUtcMs > 0 ? Math.Max(0, _status.endsAtUtcMs - DailyResetPolicy.NowUtcMs) : 0
        );
        return new StringBuilder(template)
            .Replace("{value}", value)
            .Replace("{currencyName}", currencyName)
            .Replace("{balance}", Number(_displayedBalance))
            .Replace("{loginAmount}", Number(_status.loginAmount))
            .Replace("{participationAmount}", Number(_status.participationAmount))
            .Replace("{current}", Number(_status.dailyDropCount))
            .Replace("{cap}", Number(_status.dailyDropCap))
            .Replace("{minigameRemaining}", Number(_status.minigameRemaining))
            .Replace("{minigameCap}", Number(_status.MinigameDisplayCap))
            .Replace("{minigameGranted}", Number(_status.MinigameDisplayGranted))
            .Replace("{minigameGrantedTotal}", Number(_status.minigameGrantedTotal))
            .Replace("{minigameWeek}", (_status.minigameWeekIndex + 1).ToString(CultureInfo.InvariantCulture))
            .Replace("{dropAmount}", Number(_status.monsterDropAmount))
            .Replace("{days}", $"{left.Days}")
            .Replace("{hours}", $"{left.Hours:00}")
            .Replace("{minutes}", $"{left.Minutes:00}")
            .Replace("{seconds}", $"{left.Seconds:00}")
            .ToString();
    }

    /// <summary>Leaves out the parts of the event's own scene.</summary>
    IEnumerable<T> Below<T>()
        where T : Component
    {
        var all = new List<T>();
        Object.GetAllInChildren(all, alsoInactive: true);
        return all.Where(one => !one.Object.IsIn(scenePlace.Object));
    }

    string PathOf(SceneObject at)
    {
        SceneObject parent = at.Parent!; // Only parts below the page have a path.
        string name = parent.Children.Count(one => one.Name == at.Name) > 1 ? $"{at.Name}[{at.Place}]" : at.Name;
        return parent == Object ? name : $"{PathOf(parent)}/{name}";
    }

    /// <summary>How an image looks in the page's own file.</summary>
    sealed record OwnImage(string Path, Image Target, Picture? Picture, Color Tint, bool IsOn);

    /// <summary>How a text looks in the page's own file.</summary>
    sealed record OwnText(string Path, string Words, Color? Color);
}
