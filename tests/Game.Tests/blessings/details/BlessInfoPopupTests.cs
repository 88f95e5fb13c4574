using System.Globalization;
using Xunit;

public sealed class BlessInfoPopupTests
{
    [Theory]
    [InlineData(0, true, new[] { 0.1f, 0.07f, 0.125f }, "10 7 12.5")]
    [InlineData(1, false, new[] { 0.5f, 1, 1.25f, 1.75f }, "1.5 2 2.2 2.8")]
    public void Values_have_no_more_places_than_they_need(
        float baseValue,
        bool isPercentage,
        float[] grades,
        string shown
    ) =>
        Assert.Equal(
            shown,
            string.Join(
                ' ',
                BlessInfoPopup
                    .FormatValuesForUI(
                        new()
                        {
                            baseValue = baseValue,
                            displayAsPercentage = isPercentage,
                            valuesByGrade = grades,
                        }
                    )
                    .Select(value => string.Create(CultureInfo.InvariantCulture, $"{value}"))
            )
        );
}
