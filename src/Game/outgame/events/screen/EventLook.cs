using Engine;

/// <summary>
/// What an event changes on its page: any picture and any text. It names a part by its path below the page, such as
/// "contentRoot/frame/title". When several parts have the same name, the place follows in brackets, as in "Icon[2]".
/// </summary>
sealed class EventLook
{
    readonly GenericEventPopupUI _page;
    readonly Dictionary<string, OwnImage> _images = [];
    readonly Dictionary<string, Text> _texts = [];

    /// <summary>Gives each part that was changed its own look again.</summary>
    readonly List<Action> _back = [];

    /// <param name="page">It was never active, so its parts still look as its file says.</param>
    public EventLook(GenericEventPopupUI page)
    {
        _page = page;
        foreach (Image image in Below<Image>())
            _images[PathOf(image.Object)] = new(image, OwnPicture(image), image.tint, image.IsOn);
        foreach (Text text in Below<Text>())
            _texts[PathOf(text.Object)] = text;
    }

    /// <summary>A mistyped path changes nothing, and the page looks as if it were right.</summary>
    public void ReportUnknownParts(GenericEventResources look)
    {
        IEnumerable<string> images = look.popupImages.Select(static style => style.path),
            texts = look.popupTexts.Select(static style => style.path);
        foreach (string path in images.Except(_images.Keys).Concat(texts.Except(_texts.Keys)))
            Log.Error($"[events] {look.resourceId} changes {path}, but its page has no such part");
    }

    /// <summary>
    /// To be called before the page is written, and <see cref="PutOn"/> after that: an event's own wording can contain
    /// what the page would have said.
    /// </summary>
    public void TakeOff()
    {
        foreach (Action back in _back)
            back();
        _back.Clear();
    }

    public void PutOn(GenericEventResources look, EventBlanks blanks)
    {
        Replace(_page.background, look.popupBackground);
        Replace(_page.banner, look.banner);
        Replace(_page.modeButton.Object.Get<Image>(), look.modeButtonIcon);
        Replace(_page.exchangeButton.Object.Get<Image>(), look.exchangeButtonIcon);
        foreach (GenericEventImageStyle style in look.popupImages)
            if (_images.TryGetValue(style.path, out OwnImage? own))
                Change(own, style.useCurrencyIcon ? look.currencyItem?.itemIcon : style.sprite, style);
        foreach (GenericEventTextStyle style in look.popupTexts)
            if (_texts.TryGetValue(style.path, out Text? text))
                Change(text, style, blanks);
    }

    void Replace(Image? image, Picture? picture)
    {
        if (image is null || picture is null)
            return;
        OwnImage own = _images[PathOf(image.Object)];
        _back.Add(() => image.picture = own.Picture);
        image.picture = picture;
    }

    void Change(OwnImage own, Picture? picture, GenericEventImageStyle style)
    {
        Image image = own.Image;
        _back.Add(() => (image.picture, image.tint, image.IsOn) = (own.Picture, own.Tint, own.IsOn));
        (image.picture, image.tint, image.IsOn) = (picture, style.color, style.visible);
    }

    void Change(Text text, GenericEventTextStyle style, EventBlanks blanks)
    {
        Color? color = text.color;
        _back.Add(() => text.color = color);
        if (style.overrideColor)
            text.color = style.color;
        if (!style.overrideText)
            return;
        string value = text.Value;
        // What the page writes itself it writes anew. All else gets the words of its file again, in any language.
        _back.Add(() => text.WriteBy(() => text.text is { } key ? Game.Of<Texts>().Get(key.Name) : value));
        text.Value = blanks.Fill(
            GenericEventResources.Resolve(style.localizedText, style.text),
            value,
            isOfMinigame: text.Object.IsIn(_page.minigame.Object)
        );
    }

    /// <summary>
    /// A button gives its icon to its image only when it is first seen, so until then the button is asked.
    /// </summary>
    static Picture? OwnPicture(Image image) =>
        image.Object.GetInParents<ButtonFace>(alsoInactive: true) is { icon: { } icon } face
        && face.content?.Object == image.Object
            ? icon
            : image.picture;

    /// <summary>Leaves out the parts of the event's own scene.</summary>
    List<T> Below<T>()
        where T : Component
    {
        var all = new List<T>();
        _page.Object.GetAllInChildren(all, alsoInactive: true);
        return all.FindAll(one => !one.Object.IsIn(_page.scenePlace.Object));
    }

    string PathOf(SceneObject at)
    {
        SceneObject parent = at.Parent!; // Only parts below the page have a path.
        string name = parent.Children.Count(one => one.Name == at.Name) > 1 ? $"{at.Name}[{at.Place}]" : at.Name;
        return parent == _page.Object ? name : $"{PathOf(parent)}/{name}";
    }

    /// <summary>How an image looks in the page's own file.</summary>
    sealed record OwnImage(Image Image, Picture? Picture, Color Tint, bool IsOn);
}
