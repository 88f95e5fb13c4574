/*
 * Checks that NoticeData.ParseLocalDateTime reads five numbers parted by semicolons, takes hour 24
 * as midnight of the next day, and throws on dashes or a month 13, which the test writes as null.
 */
using System.Globalization;
using Xunit;

public sealed class NoticeDataTests
{
    [Theory]
    [InlineData("2025;12;31;24;00", "2026-01-01 00:00")]
    [InlineData("2025;02;28;09;05", "2025-02-28 09:05")]
    [InlineData("2025-12-31 10:00", null)]
    [InlineData("2025;13;31;10;00", null)]
    [InlineData("", null)]
    public void Dates_are_read_as_they_are_written(string written, string? read) =>
        Assert.Equal(
            read,
            Record.Exception(() => NoticeData.ParseLocalDateTime(written)) is null
                ? NoticeData.ParseLocalDateTime(written).ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture)
                : null
        );
}
