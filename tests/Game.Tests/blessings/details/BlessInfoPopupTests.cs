/*
 * Checks what the popup about a blessing tells: how its numbers are written, whether they agree
 * with the records of the conditions, and whether its words fit. Most tests start a game, open the
 * popup through PopupCanvasManager and let half a second pass before they read its rows. Those
 * about languages change the language while the popup is open, step once so that the page follows,
 * and gather whatever is wrong in a list, so that one run names all the failures.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class BlessInfoPopupTests
{
    /// <summary>
    /// As a percentage, 0.125 is shown as 12.5. Otherwise the base is added and one decimal place
    /// kept: 1 + 1.25 = 2.25 becomes 2.2 and 1 + 1.75 = 2.75 becomes 2.8, each going to the even
    /// digit. Whole results are expected as int, the others as float.
    /// </summary>
    [Theory]
    [InlineData(0, true, new[] { 0.1f, 0.07f, 0.125f }, new object[] { 10, 7, 12.5f })]
    [InlineData(1, false, new[] { 0.5f, 1, 1.25f, 1.75f }, new object[] { 1.5f, 2, 2.2f, 2.8f })]
    public void Values_have_no_more_places_than_they_need(
        float baseValue,
        bool isPercentage,
        float[] grades,
        object[] shown
    ) =>
        Assert.Equal(
            shown,
            BlessInfoPopup.FormatValuesForUI(
                new()
                {
                    baseValue = baseValue,
                    displayAsPercentage = isPercentage,
                    valuesByGrade = grades,
                }
            )
        );

    [Theory]
    [InlineData("glass-shard", "6%")]
    [InlineData("dokkaebi-club", "5%")]
    [InlineData("crimson-dagger", "30%")]
    [InlineData("last-dance", "30%")]
    public void A_critical_chance_reads_as_a_percentage(string blessing, string first)
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.Find<PopupCanvasManager>().ShowBlessInfoPopup(new(driver.Content.Get<Bless>(blessing), -1), default);
        driver.Run(0.5f);
        // The brackets around the number make it the whole of a tagged text, so 16% can't pass for
        // 6%. Rows that are switched off don't count.
        Assert.Contains(Popups.Get<BlessInfoPopup>().tagTextGroups, row =>
            row.Object.IsOn && row.valueLocalizer.Value.Contains($">{first}<")
        );
    }

    /// <summary>The conditions have records of their own, whose values the blessings repeat.</summary>
    [Theory]
    [InlineData("spark", BlessTag.Time, StatusType.Shock)]
    [InlineData("sea-harp", BlessTag.Time, StatusType.Charm)]
    [InlineData("saw-blade-sword", BlessTag.Time, StatusType.Bleed)]
    [InlineData("pyromaniac", BlessTag.Power, StatusType.Burn)]
    public void What_each_line_does_to_a_condition_is_told(string blessing, BlessTag tag, StatusType status)
    {
        using GameDriver driver = GameDriver.Start("ground");
        ConditionData told = driver
            .Content.Get<Bless>(blessing)
            .buffEffect.possibleConditions.Find(condition => condition.possibleTag == tag);
        Assert.Equal(ConditionDisplayType.GradeHighlighted, told.displayType);
        // The numbers stand in two records, so whoever changes a condition at any grade must
        // change the blessing as well.
        for (int grade = 0; grade <= BlessInstance.HighestGrade; grade++)
        {
            ConditionData done = driver.Manager<DataManager>().ConditionDB.Get(status, grade);
            // A condition without a value for this grade is told by its duration.
            Assert.Equal(done.ValueAt(grade) ?? done.duration, told.ValueAt(grade));
        }
    }

    [Fact]
    public void No_name_of_a_value_is_cut_in_any_language()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.Find<PopupCanvasManager>().ShowBlessInfoPopup(new(driver.Content.Get<Bless>("long-sword"), -1), default);
        driver.Run(0.5f);
        // A single visible row serves to try out all the names, which spares opening a popup for
        // each blessing.
        Text name = Popups.Get<BlessInfoPopup>().tagTextGroups.Find(row => row.Object.IsOn).tagLocalizer;
        // Conditions without values by grade are left out, and a name that many blessings share is
        // tried once for each language.
        string[] all =
        [
            .. driver
                .Content.All<Bless>()
                .SelectMany(bless => bless.buffEffect.possibleConditions)
                .Where(condition => condition.valuesByGrade.Length > 0)
                .Select(TaggedTextGroup.NameOf)
                .Distinct(),
        ];
        List<string> cut = [];
        foreach (GameLanguage language in driver.Content.All<GameLanguage>().Where(known => known.isComplete))
        {
            Game.Of<Texts>().Language = language.Name;
            foreach (string key in all)
            {
                name.Show(key);
                // The text needs a step to be laid out. Measured at once, it could still have the
                // shape of the name before.
                driver.Step();
                // A name may also be squeezed in by breaking a word or by smaller letters, so
                // those count as failures too.
                if (name.IsShortened || name.BreaksWord || name.LetterSize < 27.9f)
                    cut.Add($"{language.Name}: {name.Value} ({name.LetterSize})");
            }
        }
        Assert.Empty(cut);
    }

    /// <summary>Every kind of blessing there is, in every language.</summary>
    [Fact]
    public void Each_sign_of_what_a_blessing_brings_has_its_word_beside_it()
    {
        using GameDriver driver = GameDriver.Start("ground");
        List<string> wrong = [];
        // The signs depend on the source tags, so one blessing for each combination of tags is
        // enough.
        foreach (Bless bless in driver.Content.All<Bless>().DistinctBy(bless => bless.sourceTags))
        {
            driver.Find<PopupCanvasManager>().ShowBlessInfoPopup(new(bless, -1), Vector2.Zero);
            driver.Run(0.5f);
            BlessInfoPopup page = Popups.Get<BlessInfoPopup>();
            foreach (GameLanguage language in driver.Content.All<GameLanguage>().Where(known => known.isComplete))
            {
                Game.Of<Texts>().Language = language.Name;
                driver.Step();
                // The words have just changed their width. Without a new layout the areas below
                // could belong to the language before.
                page.sourceDisplayRoot.LayoutNow();
                Area row = page.sourceDisplayRoot.AreaOnCanvas;
                foreach (SceneObject sign in page.sourceDisplayRoot.Object.Children.Where(sign => sign.IsActive))
                {
                    Text? word = sign.GetInChildren<Text>();
                    Area seen = sign.Need<Box>().AreaOnCanvas;
                    // A sign needs a word and must not reach past the left or right end of its
                    // row. Heights aren't compared.
                    if (string.IsNullOrEmpty(word?.Value) || seen.Least.X < row.Least.X || seen.Most.X > row.Most.X)
                        wrong.Add($"{language.Name}, {bless.Name}: {sign.Name} says \"{word?.Value}\" at {seen}");
                }
            }
            // The page has to be gone before the next blessing is shown, or the next round might
            // read the old one.
            page.Close();
            driver.Run(0.5f);
        }
        Assert.Empty(wrong);
    }
}
