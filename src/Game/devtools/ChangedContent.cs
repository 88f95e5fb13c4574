using Engine;

/// <summary>For developers: takes over changes in the content folder as soon as a file is saved there.</summary>
public sealed class ChangedContent(ContentReader reader)
{
    /// <param name="paths">Below the content folder.</param>
    public void Read(IReadOnlyList<string> paths)
    {
        bool isSeen = false;
        foreach (string path in paths)
            isSeen |= Read(path).Any(IsOnScreens);
        if (paths.Any(Translations.Holds))
            Game.Of<Texts>().ReadAgain();
        if (isSeen)
            BuildScreensAnew();
    }

    IReadOnlyList<object> Read(string path)
    {
        ContentChange change;
        try
        {
            change = reader.ReadAgain(path);
        }
        catch (IOException problem)
        {
            Log.Warning($"[content] {path} could not be read again: {problem.Message}");
            return [];
        }
        foreach (ContentMistake mistake in change.Mistakes)
            Log.Error($"[content] {mistake}");
        if (change.Changed.Count > 0)
            Log.Info($"[content] {path} was read again");
        return change.Changed;
    }

    /// <summary>
    /// Only for these are the screens built anew, which restarts a fight. Changed numbers count from the next blow on,
    /// and a changed enemy from the next one that appears.
    /// </summary>
    static bool IsOnScreens(object thing) =>
        thing is Template template ? template.Get<Box>() is not null : thing is TextRecord or TextStyle;

    /// <summary>Loads the whole scene again, since its other parts hold on to parts of the old screens.</summary>
    static void BuildScreensAnew()
    {
        Scenes scenes = Game.Current.Scenes;
        if (scenes.ActiveName is not { } scene)
            return;
        var popups = new List<PopupUI>();
        Game.Current.Tree.Root.GetAllInChildren(popups);
        string[] open = [.. popups.Where(popup => popup.IsOpen).Select(popup => popup.Object.Name)];
        scenes.Loaded += OpenAgain;
        scenes.Load(scene);

        void OpenAgain(string name)
        {
            scenes.Loaded -= OpenAgain;
            foreach (string popup in open)
                Game.Current.Tree.Root.FindBelow(popup)?.Get<PopupUI>()?.Open();
        }
    }
}
