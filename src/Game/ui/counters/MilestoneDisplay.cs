using Engine;

/// <summary>One line that names the next goal.</summary>
public sealed class MilestoneDisplay : Component
{
    /// <summary>The key that callers pass for "no goal".</summary>
    const string SkipLocalizationKey = "UI_Skip_Name";

    public Text? description;

    string? _key,
        _raw;
    bool _isCampHudVisible;

    /// <summary>
    /// True while the goal is announced in large letters over this line. The line is hidden meanwhile.
    /// </summary>
    public bool IsAnnounced
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Refresh();
        }
    }

    /// <summary>Whether there is a goal to show, even if its announcement hides the line just now.</summary>
    public bool HasGoal => _isCampHudVisible && HasValidMilestoneKey;

    bool HasValidMilestoneKey => _key is not SkipLocalizationKey && (_key ?? _raw) is { Length: > 0 };
    Group Group => Object.Need<Group>();
    Text Line => description ??= Object.NeedInChildren<Text>();

    public void SetCampHudVisible(bool visible)
    {
        _isCampHudVisible = visible;
        Refresh();
    }

    /// <param name="title">Changes nothing: a goal is one sentence.</param>
    public void Show(string title, string descriptionKey) => ShowDescriptionKey(descriptionKey);

    /// <summary>The text follows the player's language.</summary>
    public void ShowDescriptionKey(string descriptionKey)
    {
        (_key, _raw) = (descriptionKey, null);
        // One of the texts, about the gate, has a blank for the price of a run.
        if (HasValidMilestoneKey)
            Line.Show(descriptionKey, RunEntry.Price);
        else
            Line.Value = "";
        Refresh();
    }

    public void ShowDescriptionRaw(string text)
    {
        (_key, _raw) = (null, text);
        Line.Value = text;
        Refresh();
    }

    protected override void Enabled() => Refresh();

    void Refresh() => Group.alpha = HasGoal && !IsAnnounced ? 1 : 0;
}
