/*
 * Covers saving values as JSON, CSV or templates, and applying them to live objects through test
 * fields, build configurations and live configs. The tests mostly set a value that differs from
 * the default, send it through the tool and compare the result, so that a value that was never
 * applied can't pass unnoticed. Probe is the target for manual tests and live configs, and its
 * Amount of 3 is the value to return to.
 */
using Newtonsoft.Json;
using Stagix;
using Varnolo.Debug.Configurations;
using Varnolo.Debug.LiveConfig;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Qa;
using Varnolo.Debug.Values;

namespace Varnolo.Tests.Debug;

/// <summary>Tests how the QA tools save, restore and apply values.</summary>
public class ValueTests
{
    public sealed class Probe : Stagelet
    {
        public int Amount { get; set; } = 3;
    }

    [Fact]
    public void Serialised_values_of_every_kind_are_restored()
    {
        using var host = new HeadlessHost();
        var node = new Stagenode("Play");
        host.Stage.Scenes.Show("Other");
        host.Stage.Scenes.Show("Board", node);
        // Covers null, simple values, collections, a struct and a node of the scene. Each goes
        // through a JSON string and must come back equal, with lists and arrays compared by their
        // elements.
        object?[] values = [null, "", "a \"text\"", 1.5f, true, new List<int> { 1, 2, 3 }, new[] { "a", "b" }, new Rect(1, 2, 3, 4), node];
        foreach (var value in values)
            Assert.Equal(value, JsonConvert.DeserializeObject<SceneSerializedItem>(JsonConvert.SerializeObject(new SceneSerializedItem(value)))!.Get());
        // A type name in a file must not give access to arbitrary types.
        Assert.Null(SerializedType.GetSerializedType(typeof(System.Diagnostics.Process)).GetUnSerializedType());
    }

    private class Step
    {
        /// <summary>
        /// The storage is handed on by ToBase, so the plain Step still carries what was stored from
        /// the derived object.
        /// </summary>
        private SerializedFieldStorage serializedFieldStorage = new();

        public void Store() => serializedFieldStorage.Store(this);

        /// <summary>Returns the step as it would be read from a serialised list of steps.</summary>
        public Step ToBase() => new() { serializedFieldStorage = serializedFieldStorage };
    }

    private sealed class Jump : Step
    {
        public int Height = 2;
    }

    [Fact]
    public void A_derived_object_is_restored_from_its_serialised_base()
    {
        // 7 differs from the initial 2, so the restored height must come from the storage and not
        // from the field's initialiser.
        var jump = new Jump { Height = 7 };
        jump.Store();
        var baseStep = jump.ToBase();
        var restored = SerializedFieldStorage.GetInheritedType(baseStep);
        Assert.Equal(7, Assert.IsType<Jump>(restored).Height);
        // The restored object remembers the very instance it came from. An object that already has
        // its derived type is returned unchanged, as the next line shows.
        Assert.Same(baseStep, SerializedFieldStorage.GetBase(restored));
        Assert.Same(jump, SerializedFieldStorage.GetInheritedType<Step>(jump));
    }

    /// <summary>
    /// A cell with a comma, quote or line break is wrapped in quotes, and quotes inside it are
    /// doubled: a single quote becomes four characters.
    /// </summary>
    [Theory]
    [InlineData("a,b", "\"a,b\"")]
    [InlineData("\"", "\"\"\"\"")]
    [InlineData("two\nlines", "\"two\nlines\"")]
    public void Cells_are_escaped_and_read_back_from_their_row(string cell, string escaped)
    {
        Assert.Equal(escaped, CSV.Escape(cell));
        // The cell stands in the middle so that its comma or line break can't end it early, and
        // the empty last cell must not be dropped.
        Assert.Equal(["x", cell, ""], CSV.ReadRow(CSV.MakeRow("x", cell, "")));
    }

    /// <summary>
    /// Only the opening quote is removed; the last character must not be taken for a closing one.
    /// </summary>
    [Theory]
    [InlineData("\"", "")]
    [InlineData("\"open", "open")]
    public void A_cell_without_a_closing_quote_loses_no_characters(string cell, string text) => Assert.Equal(text, CSV.UnEscape(cell));

    [Fact]
    public void A_component_gets_its_original_values_back_after_a_manual_test()
    {
        using var host = new HeadlessHost();
        var probe = new Probe();
        var manager = new ManualTestManager();
        host.Stage.Scenes.Show("Test", new Stagenode("Probe") { probe }, new Stagenode("Tester") { new GuiHost(), manager });
        manager.TestFields.Add(new(probe, nameof(Probe.Amount)) { TestValue = 8 });
        manager.TestFields[0].ApplyTestValue();
        manager.CreateTemplate();
        var template = manager.Templates[0].Id;
        manager.LoadTemplate(template);
        // Loaded twice on purpose: the second load finds 8 in the component and must not save that
        // as the original, or clearing would not return to 3.
        manager.LoadTemplate(template);
        Assert.Equal(8, probe.Amount);
        manager.ClearTestFields();
        Assert.Equal(3, probe.Amount);

        // Templates outlive the run in which they were created.
        var laterManager = new ManualTestManager();
        host.Stage.Scenes.Show("Later", new Stagenode("Tester") { new GuiHost(), laterManager });
        laterManager.LoadTemplate(template);
        // Clearing has just set the amount to 3, so 8 shows that the new manager found and applied
        // the template by its id.
        Assert.Equal(8, probe.Amount);
    }

    private sealed class FailingItem() : ConfigurationItem("refuses")
    {
        public override bool OnConfigure(Configuration configuration) => false;
    }

    [Fact]
    public void A_failed_build_configuration_is_rolled_back()
    {
        var steps = new List<string>();
        // The failing item comes last, so both others have been applied and need to be undone.
        var configuration = new Configuration("Build", "Debug", new ValueConfigurationItem("one"), new ValueConfigurationItem("two"), new FailingItem());
        Assert.False(configuration.ApplyConfiguration((step, _) => steps.Add(step)));
        // Only the last two messages are compared, because applying the items can report steps of
        // its own before them.
        Assert.Equal(["Rolling back Build configuration for Debug: one", "Rolling back Build configuration for Debug: two"], steps.TakeLast(2));
        var values = new ValueConfigurationItem("values");
        // A missing value throws instead of silently becoming false.
        Assert.Throws<InvalidOperationException>(() => new Configurable(values, "showQA").GetValue<bool>());
    }

    [Fact]
    public void An_active_item_is_null_until_a_build_configuration_selects_it()
    {
        var build = new ConfigurationManager.BuildConfiguration("Debug");
        var pair = new ConfigurationManager.ConfigurationPair("Build");
        build.ConfigurationPairs.Add(pair);
        var manager = new ConfigurationManager(build);
        // Nothing has been applied yet. Below, the build is applied but its pair has no
        // configuration, which also gives null.
        Assert.Null(manager.GetActiveConfigurationItem<VersionConfigurationItem>());

        manager.ApplyBuildConfiguration(build);
        Assert.Null(manager.GetActiveConfigurationItem<VersionConfigurationItem>());

        var item = new VersionConfigurationItem("Version");
        // The choice takes effect through the pair, without applying the build again.
        pair.SetActiveConfiguration(new Configuration("Build", "Debug", item));
        Assert.Same(item, manager.GetActiveConfigurationItem<VersionConfigurationItem>());
    }

    private sealed class Provider(LiveConfigSet set) : LiveConfigManager(set)
    {
        /// <summary>
        /// Makes the inherited ApplyValues callable from a test, in place of values from a real
        /// provider.
        /// </summary>
        public void Give(params ActivationValue[] values) => ApplyValues(values);
    }

    [Fact]
    public void An_invalid_live_config_value_does_not_affect_the_others()
    {
        using var host = new HeadlessHost();
        var probe = new Probe();
        var target = new GeneralObjectPath(nameof(Probe.Amount));
        var set = new LiveConfigSet("Test") { Parent = { Configurables = { new("amount", typeof(int), target) } } };
        var provider = new Provider(set);
        host.Stage.Scenes.Show("Test", new Stagenode("Probe") { probe, provider });
        // The path holds only the member's name, so it needs its object before values arrive.
        target.GeneralObject.Set(probe);
        // Both values are for the same setting. The first isn't a number and is skipped, and the
        // second must still be applied.
        provider.Give(new("amount", "not a number"), new("amount", "12"));
        Assert.Equal(12, probe.Amount);
        // Overwritten so that the 12 below can only come from the saved values.
        probe.Amount = 0;
        provider.ActivateSavedValues();
        Assert.Equal(12, probe.Amount);
    }

    [Fact]
    public void Conditions_in_a_live_config_are_evaluated_after_parsing()
    {
        using var host = new HeadlessHost();
        using var parser = new LiveConditionParser(new AppLiveConditionResolver(), new RandomLiveConditionResolver());
        // Version 99.0 is meant to be above the app's own, so "a" fails. A chance of 100 percent
        // holds in any session, and an empty set of conditions counts as fulfilled.
        var text = parser.Parse("""{ "a": { "conditions": { "minAppVersion": "99.0" } }, "b": [{ "conditions": { "randomSessionPercentChance": 100 } }], "c": { "conditions": {} } }""");
        parser.PostParse(text);
        var document = Newtonsoft.Json.Linq.JObject.Parse(text);
        // Builds a new LiveCondition from the parsed text for each question, so it may only be
        // asked after PostParse.
        bool IsValid(string path) => document.SelectToken(path)!.ToObject<LiveCondition>()!.IsValid;
        Assert.False(IsValid("a.conditions"));
        Assert.True(IsValid("b[0].conditions"));
        Assert.True(IsValid("c.conditions"));
    }
}
