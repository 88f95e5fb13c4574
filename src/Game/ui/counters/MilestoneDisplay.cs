using Engine;

/// <summary>The next goal, in one line. It hides by its opacity and never takes a press.</summary>
public sealed class MilestoneDisplay : Component
{
    /// <summary>Stands for "no goal".</summary>
    const string SkipLocalizationKey = "UI_Skip_Name";

    public Text? description;

    string? _key,
        _raw;
    bool _isCampHudVisible;

    /// <summary>True while large letters say the same over this line, which hides then.</summary>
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

    /// <summary>True also while the goal is said in large letters.</summary>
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
        // The text about the gate names what a run costs.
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
