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

    public string? GetText() =>
        TargetObject.IsDestroyed ? null
        : TargetObject is Label label ? label.Text
        : FindProperty(out var owner) is { } property ? property.GetValue(owner) as string
        : null;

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
        if (FindProperty(out var owner) is not { } property) return static () => { };
        var previousText = property.GetValue(owner) as string;
        property.SetValue(owner, text);
        return () => property.SetValue(owner, previousText);
    }

    /// <summary>Finds all marked texts of a component and of the records that it contains, but not those of other components.</summary>
    internal static IEnumerable<PhraseSourcePath> Find(Stagelet target, IReadOnlyCollection<OverrideTranslateFields> forcedFields) =>
        Find(target, "", forcedFields).Select(path => new PhraseSourcePath(target, path));

    private static IEnumerable<string> Find(object owner, string path, IReadOnlyCollection<OverrideTranslateFields> forcedFields)
    {
        if (owner is IList list)
        {
            for (var i = 0; i < list.Count; i++)
                if (IsRecord(list[i]))
                    foreach (var fieldPath in Find(list[i]!, $"{path}-{i}", forcedFields)) yield return fieldPath;
            yield break;
        }
        foreach (var property in owner.GetType().GetProperties(Members))
        {
            if (!property.CanRead || !property.CanWrite || property.GetIndexParameters().Length > 0) continue;
            var propertyPath = path.Length == 0 ? property.Name : $"{path}.{property.Name}";
            if (property.PropertyType == typeof(string))
            {
                if (IsMarked(property, forcedFields)) yield return propertyPath;
            }
            else if (property.GetValue(owner) is { } value && (IsRecord(value) || value is IList))
                foreach (var fieldPath in Find(value, propertyPath, forcedFields)) yield return fieldPath;
        }
    }

    private static bool IsMarked(PropertyInfo property, IReadOnlyCollection<OverrideTranslateFields> forcedFields) =>
        property.IsDefined(typeof(TranslateFieldAttribute))
        || forcedFields.Any(field => field.ClassName == property.DeclaringType!.FullName && field.FieldName == property.Name);

    private static bool IsRecord(object? value) => value is { } and not (string or Stageobject or Delegate or ValueType)
        && value.GetType().Namespace?.StartsWith(nameof(Varnolo), StringComparison.Ordinal) == true;

    private PropertyInfo? FindProperty(out object? owner)
    {
        owner = TargetObject;
        var steps = FieldPath.Split('.');
        foreach (var step in steps[..^1])
        {
            var parts = step.Split('-');
            owner = owner?.GetType().GetProperty(parts[0], Members)?.GetValue(owner);
            foreach (var index in parts[1..]) owner = (owner as IList)?[int.Parse(index, CultureInfo.InvariantCulture)];
        }
        return owner?.GetType().GetProperty(steps[^1], Members);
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

    internal void CleanPaths() => PhraseSources.ForEach(static source => source.PhraseSourcePaths.RemoveAll(static path => path.TargetObject.IsDestroyed));
}
