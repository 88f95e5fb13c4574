using System.Numerics;
using Engine;

/// <summary>Shows what a blessing does, in words and in numbers.</summary>
public sealed class BlessInfoPopup : PopupUI
{
    public required BingoSlotUI blessIcon;
    public required Text nameLocalizer,
        descriptionText,
        activeTagLocalizer;
    public required List<TaggedTextGroup> tagTextGroups;
    public required Box sourceDisplayRoot,
        sourceTagSummon,
        sourceTagBullet,
        sourceTagArea,
        sourceTagStatus,
        sourceTagStack,
        sourceTagCharge;

    /// <summary>Below the values, if there are any.</summary>
    public required Box nextValue;

    BlessInstance? _blessToShow;

    public static string NameOf(BlessTag tag) => $"UI_BlessingType_Highlight_{tag}_Name";

    /// <summary>The values as they are shown: whole numbers as such, others with one decimal.</summary>
    public static object[] FormatValuesForUI(ConditionData condition) =>
        [
            .. condition.valuesByGrade.Select(value =>
            {
                float shown = (condition.baseValue + value) * (condition.displayAsPercentage ? 100 : 1),
                    whole = MathF.Round(shown);
                // Calculated with floats, 0.15 in percent is a little more than 15.
                bool isWhole = MathF.Abs(shown - whole) <= 1e-6f * MathF.Abs(shown);
                return isWhole ? (object)(int)whole : MathF.Round(shown * 10) / 10;
            }),
        ];

    /// <param name="screenPosition">Changes nothing: the popup opens in the middle, wherever was tapped.</param>
    public void Prepare(BlessInstance bless, Vector2 screenPosition)
    {
        _blessToShow = bless;
        InitializeIfNeeded();
    }

    /// <summary>
    /// Moves the popup in front of everything under that parent, such as the result of a run, which lies above all
    /// popups.
    /// </summary>
    public void MoveToFrontUnder(SceneObject? parent)
    {
        if ((parent ?? Home) is { } place)
            Object.SetParent(place);
    }

    public void RestoreHomeParent() => GoHome();

    /// <summary>
    /// Closes the popup. Whoever reads about the blessing that waits beside the board, and then taps a slot, means to
    /// lay it there.
    /// </summary>
    public override void TapBeside(Vector2 point)
    {
        Close();
        if (
            PopupCanvasManager.Instance.FindPopup<BlessBingoPopup>() is { } placing
            && placing.SourceBlessSlot.GetCurrentBless() == _blessToShow
        )
            placing.CurrentBoard.slots.FirstOrDefault(slot => slot.IsNear(point))?.TryChoose();
    }

    protected override void Shown()
    {
        if (_blessToShow is { } bless)
            Show(bless);
    }

    void Show(BlessInstance bless)
    {
        Bless record = bless.BaseData;
        blessIcon.SetBless(bless);
        nameLocalizer.Show(record.localizedName.Name);
        descriptionText.WriteBy(() => BlessingWords.Of(bless));
        ShowSources(record.sourceTags);
        activeTagLocalizer.WriteBy(() => BlessingWords.SignOf(bless));
        ShowValues(bless);
    }

    void ShowSources(BlessSourceTag sources)
    {
        foreach (
            (Box sign, BlessSourceTag source) in (ReadOnlySpan<(Box, BlessSourceTag)>)
                [
                    (sourceTagSummon, BlessSourceTag.Summon),
                    (sourceTagBullet, BlessSourceTag.Bullet),
                    (sourceTagArea, BlessSourceTag.Area),
                    (sourceTagStatus, BlessSourceTag.Status),
                    (sourceTagStack, BlessSourceTag.Stack),
                    (sourceTagCharge, BlessSourceTag.Charge),
                ]
        )
            sign.Object.IsOn = sources.HasFlag(source);
        sourceDisplayRoot.Object.IsOn = sources != BlessSourceTag.None;
    }

    /// <summary>Shows one row for each active tag that has values. An Oblivion blessing shows all of them.</summary>
    void ShowValues(BlessInstance bless)
    {
        foreach (TaggedTextGroup row in tagTextGroups)
            row.Object.IsOn = false;
        foreach (ConditionData condition in bless.BaseData.buffEffect.possibleConditions)
        {
            BlessTag tag = condition.possibleTag;
            bool isAtWork = bless.ActiveTags.Contains(BlessTag.Oblivion) || bless.ActiveTags.Contains(tag);
            if (
                !isAtWork
                || condition is not { displayType: ConditionDisplayType.GradeHighlighted, valuesByGrade.Length: > 0 }
            )
                continue;
            if (tagTextGroups.Find(row => row.tag == tag) is { Object.IsOn: false } row)
                row.Show(condition, bless.GetGradeForTag(tag));
        }
        nextValue.Object.IsOn = tagTextGroups.Exists(static row => row.Object.IsOn);
    }
}
