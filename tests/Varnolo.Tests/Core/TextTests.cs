/*
 * Checks the text helpers: number formats, cutting, comparing and formatting strings, and the
 * conversion of names, times and versions. Expected values are written out in full, so a change in
 * displayed text or in an edge case fails here.
 */
using System.Globalization;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Tests.Core;

public class TextTests
{
    [Fact]
    public void Only_displayed_numbers_use_the_players_number_format()
    {
        // The culture set here affects Comma, but neither NonComma nor string interpolation. It is
        // static and stays in force until it is set again.
        PlayerCulture.Current = new("de-DE");
        Assert.Equal("1.234.567", 1234567.Comma());
        Assert.Equal("1234567", CoreU.NonComma(1234567));
        Assert.Equal("1.5", $"{1.5}");
        PlayerCulture.Current = CultureInfo.InvariantCulture;
        Assert.Equal("1,234,567", 1234567.Comma());
    }

    [Fact]
    public void Strings_can_be_cut_at_separators()
    {
        Assert.Equal("value", "key=value".From("="));
        Assert.Equal("=value", "key=value".From("=", include: true));
        Assert.Equal("c", "a.b.c".FromLast("."));
        Assert.Equal("key=", "key=value".To("=", include: true));
        Assert.Equal("a.b", "a.b.c".ToLast("."));
        // Without a separator in the text, To returns all of it.
        Assert.Equal("abc", "abc".To("="));
        // The limit counts the kept characters, not the three dots added to them.
        Assert.Equal("abc...", "abcdef".Ellipsis(3));
    }

    [Theory]
    [InlineData("a/b/c", "a/b/d", 4, 3)]
    [InlineData("abc", "abc", -1, -1)]
    [InlineData("ab", "abc", 2, -1)]
    public void Comparing_paths_finds_their_first_difference(string path, string other, int position, int separator)
    {
        Assert.Equal(position, path.Different(other));
        // With a separator, the result is its last position before the difference: the paths
        // differ at 4, and the slash before that is at 3. It is -1 when the texts are equal or
        // have no separator.
        Assert.Equal(separator, path.Different(other, "/"));
    }

    [Fact]
    public void Collections_are_formatted_as_readable_text()
    {
        Assert.Equal("[[1,2],[3]]", new int[][] { [1, 2], [3] }.PrintVal());
        Assert.Equal("[a: 1,b: [2,x]]", new Dictionary<string, object> { ["a"] = 1, ["b"] = new object[] { 2, "x" } }.PrintVal());
        Assert.Equal("[null,\nx]", new[] { null, "x" }.PrintVal(perLine: true));
    }

    /// <summary>
    /// Titles keep a run of capitals together but split off its last one, even at the end: "ABC"
    /// becomes "AB C". Snake case puts an underscore before every capital, including the first.
    /// </summary>
    [Theory]
    [InlineData("PascalCase", "Pascal Case", "_pascal_case")]
    [InlineData("camelCase", "Camel Case", "camel_case")]
    [InlineData("HTTPServer", "HTTP Server", "_h_t_t_p_server")]
    [InlineData("ABC", "AB C", "_a_b_c")]
    public void Identifiers_are_converted_to_titles_and_snake_case(string name, string title, string snake)
    {
        Assert.Equal(title, CoreU.PascalToTitle(name));
        Assert.Equal(snake, CoreU.PascalToSnake(name));
    }

    /// <summary>
    /// Exactly three days still appear as 72 hours, and 2.01:05:07 as 2 * 24 + 1 = 49. In the form
    /// with days, minutes are dropped, and a time that has run out shows as 0:00.
    /// </summary>
    [Theory]
    [InlineData("4.05:30:00", "4d 5h")]
    [InlineData("3.00:00:00", "72:00:00")]
    [InlineData("2.01:05:07", "49:05:07")]
    [InlineData("01:00:00", "1:00:00")]
    [InlineData("00:59:59", "59:59")]
    [InlineData("-00:00:05", "0:00")]
    public void A_countdown_shows_the_remaining_time(string remaining, string text) =>
        Assert.Equal(text, CoreU.GetRemainingTimeString(TimeSpan.Parse(remaining)));

    /// <summary>
    /// Parts are compared as numbers, so 10 is above 9, and a missing part ranks below a 0. A
    /// letter counts before the number that follows it: b2 is above a9.
    /// </summary>
    [Theory]
    [InlineData("1.2", "1.2.0", -1)]
    [InlineData("1.10", "1.9", 1)]
    [InlineData("1.0b2", "1.0a9", 1)]
    [InlineData("2.1a", "2.1a", 0)]
    public void Versions_are_compared_part_by_part(string version, string other, int order)
    {
        Assert.Equal(order > 0, CoreU.IsVersionAboveMinVersion(version, other, include: false));
        // The limit itself is included by default, so equal versions pass here but not with
        // include: false.
        Assert.Equal(order >= 0, CoreU.IsVersionAboveMinVersion(version, other));
        Assert.Equal(order < 0, CoreU.IsVersionBelowMaxVersion(version, other, include: false));
    }

    [Fact]
    public void Unix_timestamps_are_converted_in_both_directions()
    {
        var moment = new DateTime(2024, 2, 29, 12, 30, 15, DateTimeKind.Utc);
        Assert.Equal(1709209815, moment.ToUnixTime(useSeconds: true));
        // Without useSeconds, ToUnixTime must be read back with useSeconds: false, or the units
        // wouldn't match. Converting to UTC keeps the comparison independent of the machine's time
        // zone.
        Assert.Equal(moment, CoreU.UnixTimeStampToDateTime(moment.ToUnixTime(), useSeconds: false).ToUniversalTime());
    }
}
