using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Varnolo.Generators;

/// <summary>Generates the part of a class that sets its properties marked <c>[Injected]</c> to the registered services.</summary>
[Generator]
public sealed class InjectedGenerator : IIncrementalGenerator
{
    private const string Services = "Varnolo.Core.Services";
    private const string AttributeName = "InjectedAttribute";

    private static readonly SymbolDisplayFormat FullName =
        SymbolDisplayFormat.FullyQualifiedFormat.AddMiscellaneousOptions(SymbolDisplayMiscellaneousOptions.IncludeNullableReferenceTypeModifier);

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var parts = context.SyntaxProvider.ForAttributeWithMetadataName(
            $"{Services}.{AttributeName}", predicate: static (_, _) => true, transform: static (found, _) => WritePart(found.TargetSymbol));
        context.RegisterSourceOutput(parts.Where(static part => part.File != null), static (output, part) => output.AddSource(part.File, part.Text));
    }

    /// <summary>
    /// Returns the code for all marked properties of a class if the given one is the first of them, otherwise default. Only returns text, so that later
    /// steps don't run as long as the text stays the same.
    /// </summary>
    private static (string File, string Text) WritePart(ISymbol property)
    {
        var type = property.ContainingType;
        var injected = type.GetMembers().OfType<IPropertySymbol>().Where(IsMarked).ToArray();
        var isFirst = SymbolEqualityComparer.Default.Equals(property, injected[0]);
        return isFirst ? (GetFileName(type), Write(type, injected)) : default;
    }

    private static bool IsMarked(IPropertySymbol property) => property.GetAttributes().Any(static attribute => attribute.AttributeClass?.Name == AttributeName);

    private static string GetFileName(INamedTypeSymbol type) => $"{type.ToDisplayString().Replace('<', '(').Replace('>', ')')}.g.cs";

    private static string Write(INamedTypeSymbol type, IPropertySymbol[] injected) => $$"""
        #nullable enable
        namespace {{type.ContainingNamespace.ToDisplayString()}};

        partial class {{type.ToDisplayString(SymbolDisplayFormat.MinimallyQualifiedFormat)}}
        {
        {{Lines(injected, static property => $"""
                private {GetService(property)} __{property.Name} = null!;
                {SyntaxFacts.GetText(property.DeclaredAccessibility)} partial {property.Type.ToDisplayString(FullName)} {property.Name} => __{property.Name};
            """)}}

            public override void ResolveDependencies(global::{{Services}}.ServiceDependencyResolver dependencyResolver)
            {
                base.ResolveDependencies(dependencyResolver);
        {{Lines(injected, static property => $"        dependencyResolver.Inject(out __{property.Name});")}}
                OnResolved(dependencyResolver);
            }

            partial void OnResolved(global::{{Services}}.ServiceDependencyResolver dependencyResolver);
        }

        """;

    /// <summary>Returns the type under which the service is registered, even if the property is nullable.</summary>
    private static string GetService(IPropertySymbol property) =>
        property.Type.WithNullableAnnotation(NullableAnnotation.NotAnnotated).ToDisplayString(FullName);

    private static string Lines(IPropertySymbol[] properties, Func<IPropertySymbol, string> write) => string.Join("\n", properties.Select(write));
}
