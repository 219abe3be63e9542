using System.Collections;
using System.Globalization;
using System.Reflection;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Languages.Scenes;

/// <summary>Marks a component's property whose text is shown to players.</summary>
[AttributeUsage(AttributeTargets.Property)]
internal sealed class TranslateFieldAttribute : Attribute;

/// <summary>Marks a property for translation without a <see cref="TranslateFieldAttribute"/>.</summary>
/// <param name="ClassName">The class name with its namespace.</param>
internal readonly record struct OverrideTranslateFields(string AssemblyName, string ClassName, string FieldName);

/// <summary>The location of a text: a label, or a component and a path of properties such as "Steps-2.Title".</summary>
internal sealed record PhraseSourcePath(Stagelet TargetObject, string FieldPath = "")
{
    private const BindingFlags Members = BindingFlags.Public | BindingFlags.Instance;

    public string? GetText()
    {
        if (TargetObject.IsDestroyed) return null;
        if (TargetObject is Label label) return label.Text;
        return FindProperty() is var (owner, property) ? property.GetValue(owner) as string : null;
    }

    /// <summary>Replaces the text. Returns an action that restores the previous one.</summary>
    internal Action Write(string? text)
    {
        if (TargetObject is Label label)
        {
            var previousPhrase = label.Phrase;
            var previousLabelText = label.Text;
            label.Phrase = CombinedText.Untranslated(text);
            return () => label.Phrase = previousPhrase ?? CombinedText.Untranslated(previousLabelText);
        }
        if (FindProperty() is not var (owner, property)) return static () => { };
        var previousText = property.GetValue(owner) as string;
        property.SetValue(owner, text);
        return () => property.SetValue(owner, previousText);
    }

    /// <summary>Finds all marked texts of a component and of the records that it contains, but not those of other components.</summary>
    internal static IEnumerable<PhraseSourcePath> Find(Stagelet target, IReadOnlyCollection<OverrideTranslateFields> forcedFields) =>
        Find(target, "", forcedFields).Select(path => new PhraseSourcePath(target, path));

    /// <summary>Returns the paths of the marked texts in a list, or else in an object's properties.</summary>
    /// <param name="path">The path of the owner itself.</param>
    private static IEnumerable<string> Find(object owner, string path, IReadOnlyCollection<OverrideTranslateFields> forcedFields) =>
        owner is IList list ? FindInElements(list, path, forcedFields) : FindInProperties(owner, path, forcedFields);

    private static IEnumerable<string> FindInElements(IList list, string path, IReadOnlyCollection<OverrideTranslateFields> forcedFields)
    {
        for (var i = 0; i < list.Count; i++)
        {
            if (!IsRecord(list[i])) continue;
            foreach (var fieldPath in Find(list[i]!, $"{path}-{i}", forcedFields)) yield return fieldPath;
        }
    }

    private static IEnumerable<string> FindInProperties(object owner, string path, IReadOnlyCollection<OverrideTranslateFields> forcedFields)
    {
        foreach (var property in owner.GetType().GetProperties(Members))
        {
            if (!property.CanRead || !property.CanWrite || property.GetIndexParameters().Length > 0) continue;
            var propertyPath = path.Length == 0 ? property.Name : $"{path}.{property.Name}";
            if (property.PropertyType == typeof(string))
            {
                if (IsMarked(property, forcedFields)) yield return propertyPath;
                continue;
            }
            var value = property.GetValue(owner);
            var canContainTexts = value is IList || IsRecord(value);
            if (!canContainTexts) continue;
            foreach (var fieldPath in Find(value!, propertyPath, forcedFields)) yield return fieldPath;
        }
    }

    private static bool IsMarked(PropertyInfo property, IReadOnlyCollection<OverrideTranslateFields> forcedFields) =>
        property.IsDefined(typeof(TranslateFieldAttribute))
        || forcedFields.Any(field => field.ClassName == property.DeclaringType!.FullName && field.FieldName == property.Name);

    /// <summary>Whether the value is one of the game's own records or data classes.</summary>
    private static bool IsRecord(object? value)
    {
        if (value is null or string or Stageobject or Delegate or ValueType) return false;
        return value.GetType().Namespace?.StartsWith(nameof(Varnolo), StringComparison.Ordinal) == true;
    }

    /// <summary>Follows the path to the property with the text. Returns null if an object on the way no longer exists.</summary>
    private (object Owner, PropertyInfo Property)? FindProperty()
    {
        object? owner = TargetObject;
        var steps = FieldPath.Split('.');
        foreach (var step in steps[..^1])
        {
            // A step can contain list indexes after the name, as in "Steps-2".
            var parts = step.Split('-');
            var name = parts[0];
            var indexes = parts[1..];
            owner = owner?.GetType().GetProperty(name, Members)?.GetValue(owner);
            foreach (var index in indexes) owner = (owner as IList)?[int.Parse(index, CultureInfo.InvariantCulture)];
        }
        var property = owner?.GetType().GetProperty(steps[^1], Members);
        return property == null ? null : (owner!, property);
    }
}

/// <summary>All places in a scene that show the same text.</summary>
internal sealed class PhraseSource(PhraseSourcePath path)
{
    public string Id { get; init; } = CoreU.RandomString(10);
    public List<PhraseSourcePath> PhraseSourcePaths { get; } = [path];

    public string? GetText() => PhraseSourcePaths.Select(static path => path.GetText()).FirstOrDefault(static text => text != null);

    public void Add(PhraseSourcePath path)
    {
        if (!PhraseSourcePaths.Contains(path)) PhraseSourcePaths.Add(path);
    }
}

internal sealed class PhraseSourceSet
{
    public List<PhraseSource> PhraseSources { get; } = [];

    public PhraseSource? GetPhraseSourceById(string id) => PhraseSources.Find(source => source.Id == id);

    /// <summary>Removes paths to destroyed objects, and sources that have no paths left.</summary>
    public void Clean()
    {
        CleanPaths();
        PhraseSources.RemoveAll(static source => source.PhraseSourcePaths.Count == 0);
    }

    /// <summary>Adds each place with a text to the source that has the same text, or else to a new source.</summary>
    internal void AddPlaces(IEnumerable<PhraseSourcePath> places)
    {
        var sourcesByText = PhraseSources
            .Where(static source => !string.IsNullOrEmpty(source.GetText()))
            .ToDictionary(static source => source.GetText()!);
        foreach (var place in places)
        {
            var text = place.GetText();
            if (string.IsNullOrEmpty(text)) continue;
            if (sourcesByText.TryGetValue(text, out var knownSource))
            {
                knownSource.Add(place);
                continue;
            }
            var newSource = new PhraseSource(place);
            sourcesByText.Add(text, newSource);
            PhraseSources.Add(newSource);
        }
    }

    internal void CleanPaths() => PhraseSources.ForEach(static source => source.PhraseSourcePaths.RemoveAll(static path => path.TargetObject.IsDestroyed));
}
